package com.korvi.examples.film;

import com.korvi.brevan.IMediaItem;
import com.korvi.brevan.engine.GeneratorWrapper;
import com.korvi.brevan.engine.ScriptWrapper;
import com.korvi.brevan.engine.ThemeManagerWrapper;
import com.korvi.brevan.engine.ThemeWrapper;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;
import java.util.concurrent.Callable;
import java.util.concurrent.ForkJoinPool;
import java.util.concurrent.ForkJoinTask;
import java.util.stream.Stream;
import javax.imageio.ImageIO;
import picocli.CommandLine;
import picocli.CommandLine.Command;
import picocli.CommandLine.Model.UsageMessageSpec;
import picocli.CommandLine.Option;
import picocli.CommandLine.Parameters;

/**
 * Makes a highlight film, in the three steps of any application: read the themes, have a generator render a script, and
 * export or play that script. The system property "morvik.content" names the folder of the themes.
 */
@Command(name = "film", sortOptions = false, description = "Makes a highlight film of photos and videos.")
public final class Film implements Callable<Integer> {
    private static final String THEME_URI_PREFIX = "brevan:theme:";

    @Parameters(
            paramLabel = "FOLDER or FILES",
            defaultValue = "/usr/share/backgrounds/mate/nature",
            description = "Photos and videos, taken in the order of their names (default: some nature photos). "
                    + "Of a folder, earlier films and the folders within it are left out.")
    private List<Path> mSources;

    @Option(
            names = "-o",
            paramLabel = "OUT.mp4",
            defaultValue = "film.mp4",
            description = "The file to write (default: ${DEFAULT-VALUE}). Only an earlier film is replaced.")
    private Path mOutput;

    @Option(
            names = "--theme",
            paramLabel = "NAME",
            defaultValue = "drift",
            description = "The look of the film (default: ${DEFAULT-VALUE}). "
                    + "Videos keep their sound in \"zero\" alone.")
    private String mTheme;

    @Option(names = "--music", paramLabel = "FILE", description = "Your own music instead of the theme's.")
    private Path mMusic;

    @Option(names = "--high", description = "A finer picture in a larger file.")
    private boolean mHighQuality;

    @Option(names = "--preview", description = "Play the film in a window instead of writing it.")
    private boolean mPreview;

    @Option(names = {"-h", "--help"}, usageHelp = true, description = "Show this text.")
    private boolean mHelp;

    private final ForkJoinTask<ThemeManagerWrapper> mThemes;
    private final ProgressBar mBar = new ProgressBar();

    private Film(ForkJoinTask<ThemeManagerWrapper> themes) {
        mThemes = themes;
    }

    /** The engine starts and the readers of photos are looked up while the command line is read. */
    public static void main(String[] arguments) {
        ForkJoinPool.commonPool().submit(ImageIO::scanForPlugins);
        String content = System.getProperty("morvik.content");
        Film film = new Film(ForkJoinPool.commonPool().submit(() -> startEngine(content)));
        CommandLine commandLine = new CommandLine(film).setExpandAtFiles(false);
        commandLine
                .getHelpSectionMap()
                .put(UsageMessageSpec.SECTION_KEY_FOOTER, help -> "\nThemes: " + film.themeNames() + "\n");
        int exitCode = commandLine.execute(arguments);
        film.mThemes.join().close();
        System.exit(exitCode);
    }

    private static ThemeManagerWrapper startEngine(String content) {
        try {
            return ThemeManagerWrapper.New(content);
        } catch (LinkageError e) {
            System.err.println("Cannot start the engine: " + e.getMessage());
            System.exit(CommandLine.ExitCode.SOFTWARE);
            throw e;
        }
    }

    @Override
    public Integer call() throws InterruptedException {
        try {
            if (mPreview) {
                preview();
            } else {
                export();
            }
            return CommandLine.ExitCode.OK;
        } catch (FilmException e) {
            mBar.say(e.getMessage());
            return CommandLine.ExitCode.SOFTWARE;
        }
    }

    private void export() throws FilmException {
        Path folder = mOutput.toAbsolutePath().getParent();
        if (Files.isDirectory(mOutput) || !Files.isDirectory(folder) || !Files.isWritable(folder)) {
            throw new FilmException("Cannot write " + mOutput);
        }
        boolean isTaken = mOutput.toFile().length() > 0; // mktemp leaves an empty file
        if (isTaken && !mayReplaceOutput()) {
            throw new FilmException("The film would replace " + mOutput + ": choose another name with -o");
        }
        try (ScriptWrapper script = renderScript()) {
            Export.run(script, mHighQuality, mOutput, mBar);
            System.out.printf("Wrote %s, %.1f seconds%n", mOutput, script.getPlaybackTimeMs() / 1000.0);
        }
    }

    /** Whether it is a film of an earlier run, of which the new one isn't made. */
    private boolean mayReplaceOutput() {
        return EarlierFilm.isAt(mOutput)
                && Stream.concat(mSources.stream(), Stream.ofNullable(mMusic))
                        .noneMatch(source -> MediaFiles.isSameFile(source, mOutput));
    }

    private void preview() throws FilmException, InterruptedException {
        Preview.requireDisplay();
        try (ScriptWrapper script = renderScript()) {
            mBar.clear();
            Preview.run(script);
        }
    }

    private ScriptWrapper renderScript() throws FilmException {
        try (MediaFiles files = new MediaFiles(mSources, mOutput);
                GeneratorWrapper generator = GeneratorWrapper.New(mThemes.join());
                ThemeWrapper theme = mThemes.join().findTheme(THEME_URI_PREFIX + mTheme)) {
            if (theme == null) {
                throw new FilmException("There is no theme \"" + mTheme + "\". Choose one of: " + themeNames());
            }
            generator.useTheme(theme);
            if (mMusic != null) {
                generator.setMusic(MusicFile.read(mMusic));
            }
            List<MediaFile> media = files.take(generator.getMaxMediaListSize(), mBar);
            Pace pace = mMusic == null ? Pace.of(theme, mThemes.join()) : Pace.FREE;
            generator.setMediaList(media.stream().map(pace::fit).toArray(IMediaItem[]::new));

            ScriptWrapper script = generator.renderToScript();
            if (script == null) {
                throw new FilmException("Cannot make a film in the theme \"" + mTheme + "\"");
            }
            return script;
        }
    }

    private String themeNames() {
        ThemeManagerWrapper themes = mThemes.join();
        List<String> names = new ArrayList<>();
        for (int i = 0; i < themes.getThemeCount(); i++) {
            try (ThemeWrapper theme = themes.getTheme(i)) {
                names.add(theme.getUri().replace(THEME_URI_PREFIX, ""));
            }
        }
        return String.join(", ", names);
    }
}
