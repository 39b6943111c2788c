import android.graphics.Bitmap;
import com.korvi.morvik.Point3F;
import com.korvi.morvik.fx.*;
import com.korvi.morvik.fx.controls.*;
import com.korvi.morvik.tilano.BitmapLoader;
import com.korvi.platform.Screen;
import java.awt.*;
import java.awt.event.*;
import java.awt.image.*;
import java.io.IOException;
import java.nio.file.*;
import java.util.Collections;
import java.util.Comparator;
import java.util.List;
import java.util.stream.*;
import javax.swing.*;

/**
 * The photos of a folder on a wall. A click has one glide to the front, with its name, and another sends it back.
 * Arguments: the folder of the scenes, which PhotoWallScenes.cpp writes, and that of the photos.
 */
public final class PhotoWall extends JComponent {
    private static final int SCREEN = 1920 * 1080; // in pixels

    private final FxViewObject view = FxViewObject.create(null);
    private final FxScene wall;
    private final List<Photo> photos;
    private Photo photoInFront; // or null; for the render thread
    private Screen screen = new Screen(1, 1);
    private BufferedImage picture;
    private double scale; // from its pixels to the units of the scenes

    private final class Photo {
        final String path;
        final FxScene scene;
        final FxSceneContainer place;
        final FxTimelineAnimation begin;
        FxControlsAnimation glide; // would end if nobody held it

        Photo(String scenes, Path file, int number) {
            path = file.toString();
            scene = FxScene.create(scenes + "/photo.tln", true);
            begin = scene.getTimelineAnimationByMarkerName("begin");
            ((FxTextLabel) scene.getChild("Name")).setString(file.getFileName().toString());
            place = (FxSceneContainer) wall.getChild("Photo " + number);
            place.setScene(scene);
        }

        void show(String image, Bitmap bitmap) {
            ((FxDynamicImage) scene.getChild(image)).setImage(bitmap);
        }

        /** From wherever it is. */
        void glideTo(FxSceneContainer target, int end) {
            glide = target.createControlAnimation(0.6f, scene);
            glide.play(0, 1, 1, PlaybackMode.ONCE, Easing.IN_OUT_QUAD);
            begin.play(IFxAnimation.CURRENT_PLAYBACK_PERCENTAGE, end, 1, PlaybackMode.ONCE, Easing.LINEAR);
        }
    }

    PhotoWall(String scenes, List<Path> files) {
        wall = view.createScene(FxSceneLoader.create(scenes + "/wall.tln"), true);
        wall.setFrame(files.size());
        photos = IntStream.range(0, files.size()).mapToObj(i -> new Photo(scenes, files.get(i), i)).toList();
        new Thread(() -> photos.forEach(photo -> photo.show("Small", read(photo.path, SCREEN / photos.size()))))
                .start();
        setPreferredSize(new Dimension(1280, 720));
        addMouseListener(new MouseAdapter() {
            @Override
            public void mousePressed(MouseEvent event) {
                FxRunAsync.Execute(() -> click(event.getX() * scale, event.getY() * scale));
            }
        });
    }

    /** On the render thread, where no call has to wait. */
    private Photo click(double x, double y) {
        Photo last = photoInFront;
        if (last != null) {
            photoInFront = null;
            last.place.sendToFront(); // of the other places
            last.glideTo(last.place, 0);
        } else if (!photos.isEmpty()) {
            Photo next = Collections.min(photos, Comparator.comparingDouble(photo -> {
                Point3F middle = photo.place.getWorldPosition();
                return Math.hypot(middle.x - x, middle.y - y);
            }));
            photoInFront = next;
            next.glideTo((FxSceneContainer) wall.getChild("Front"), 1);
            photos.forEach(photo -> photo.show("Large", null)); // or each would stay in memory
            new Thread(() -> next.show("Large", read(next.path, SCREEN))).start();
        }
        return last;
    }

    /** The photo, upright and with no more pixels than that; null if it cannot be read. */
    private static Bitmap read(String path, double mostPixels) {
        Bitmap photo = BitmapLoader.DecodeFile(path);
        if (photo == null) {
            return null;
        }
        double shrink = Math.min(1, Math.sqrt(mostPixels / photo.getWidth() / photo.getHeight()));
        int width = (int) Math.ceil(shrink * photo.getWidth());
        int height = (int) Math.ceil(shrink * photo.getHeight());
        photo = Bitmap.createScaledBitmap(photo, width, height, true);
        for (int turns = List.of(1, 6, 3, 8).indexOf(BitmapLoader.GetFileRotation(path)); turns > 0; --turns) {
            int[] row = new int[photo.getWidth()];
            Bitmap turned = Bitmap.createBitmap(photo.getHeight(), row.length, Bitmap.Config.ARGB_8888);
            for (int y = 0; y < photo.getHeight(); ++y) {
                photo.getPixels(row, 0, row.length, 0, y, row.length, 1);
                turned.setPixels(row, 0, 1, turned.getWidth() - 1 - y, 0, 1, row.length);
            }
            photo = turned;
        }
        return photo;
    }

    /** A window of another size needs another screen. The view is as large as the scenes, or larger on one side. */
    @Override
    public void setBounds(int x, int y, int width, int height) {
        super.setBounds(x, y, width, height);
        if (width < 1 || height < 1) {
            return;
        }
        screen.close();
        screen = new Screen(width, height);
        screen.setListener(this::repaint);
        scale = Math.max(1920.0 / width, 1080.0 / height);
        int viewWidth = (int) (scale * width);
        int viewHeight = (int) (scale * height);
        view.setSurface(screen.getSurface(), FxViewObject.FORMAT_RGBX_8888, width, height, viewWidth, viewHeight);
        wall.setPosition(new Point3F((viewWidth - 1920) / 2f, (viewHeight - 1080) / 2f, 0));
    }

    @Override
    protected void paintComponent(Graphics graphics) {
        Screen.Picture newest = screen.getNewest();
        if (newest != null) {
            Bitmap bitmap = newest.bitmap();
            int width = bitmap.getWidth();
            int height = bitmap.getHeight();
            picture = new BufferedImage(width, height, BufferedImage.TYPE_INT_RGB);
            int[] pixels = ((DataBufferInt) picture.getRaster().getDataBuffer()).getData();
            bitmap.getPixels(pixels, 0, width, 0, 0, width, height);
            bitmap.recycle();
        }
        graphics.drawImage(picture, 0, 0, null);
    }

    public static void main(String[] arguments) throws IOException {
        List<Path> files;
        try (Stream<Path> found = Files.list(Path.of(arguments[1]))) {
            files = found.filter(Files::isRegularFile)
                    .filter(file -> file.toString().matches("(?i).*\\.(jpe?g|png|webp|gif|bmp|tiff?)"))
                    .sorted()
                    .limit(200) // as many as the wall has places
                    .toList();
        }
        PhotoWall wall = new PhotoWall(arguments[0], files);
        EventQueue.invokeLater(() -> {
            JFrame window = new JFrame("Photo wall");
            window.setDefaultCloseOperation(JFrame.EXIT_ON_CLOSE);
            window.add(wall);
            window.pack();
            window.setVisible(true);
        });
    }
}
