import com.korvi.brevan.IExporterListener;
import com.korvi.brevan.IMediaItem;
import com.korvi.brevan.engine.*;
import java.util.Arrays;

/** The least that makes a film. Arguments: the folder of the themes, then two or more landscape photos. */
public final class Shortest {
    record Photo(String path) implements IMediaItem {
        public int getMediaItemType() { return TYPE_PHOTO; }
        public int getMediaItemFormat() { return FORMAT_LANDSCAPE; }
        public String getFilename() { return path; }
        public String getId() { return path; }
        public int getDurationMs() { return 0; }
        public int getTrimmedOffsetMs() { return 0; }
    }

    public static void main(String[] arguments) {
        try (var themes = ThemeManagerWrapper.New(arguments[0]);
                var theme = themes.findTheme("brevan:theme:drift");
                var generator = GeneratorWrapper.New(themes);
                var exporter = ExporterWrapper.New()) {
            generator.useTheme(theme);
            generator.setMediaList(Arrays.stream(arguments).skip(1).map(Photo::new).toArray(IMediaItem[]::new));
            exporter.setExporterListener(new IExporterListener() {
                public void onExportComplete() { System.out.println("Wrote film.mp4"); }
                public void onError(int error, String message) { System.err.println(message); }
            });
            try (var script = generator.renderToScript()) {
                exporter.startExport(script, /* highQuality= */ false, "film.mp4");
            }
        }
    }
}
