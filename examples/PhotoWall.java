import android.graphics.Bitmap;
import com.korvi.morvik.Point3F;
import com.korvi.morvik.fx.*;
import com.korvi.morvik.fx.controls.*;
import com.korvi.morvik.tilano.BitmapLoader;
import com.korvi.platform.Screen;
import java.awt.Dimension;
import java.awt.Graphics;
import java.awt.event.*;
import java.awt.image.*;
import java.io.File;
import java.util.*;
import javax.swing.*;

/**
 * The photos of a folder on a wall. A click has one glide to the front, with its name, and another sends it back.
 * Arguments: the folder of the scenes, which PhotoWallScenes.cpp writes, and that of the photos.
 */
public final class PhotoWall extends JComponent {
    private final Screen screen = new Screen(1280, 720);
    private final FxViewObject view = FxViewObject.create(null);
    private final FxScene wall;
    private final List<Photo> photos = new ArrayList<>();
    private Photo inFront; // or null; for the render thread

    private final class Photo {
        final String path;
        final FxScene scene;
        final FxSceneContainer place;
        final FxTimelineAnimation begin;
        FxControlsAnimation glide; // would end if nobody held it

        Photo(String scenes, File file) {
            path = file.getPath();
            scene = FxScene.create(scenes + "/photo.tln", true);
            begin = scene.getTimelineAnimationByMarkerName("begin");
            ((FxTextLabel) scene.getChild("Name")).setString(file.getName());
            place = (FxSceneContainer) wall.getChild("Photo " + photos.size());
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

    PhotoWall(String scenes, List<File> files) {
        setPreferredSize(new Dimension(1280, 720));
        screen.setListener(this::repaint);
        view.setSurface(screen.getSurface(), FxViewObject.FORMAT_RGBX_8888, 1280, 720, 1920, 1080); // pixels, units
        wall = view.createScene(FxSceneLoader.create(scenes + "/wall.tln"), true);
        wall.setFrame(files.size());
        files.forEach(file -> photos.add(new Photo(scenes, file)));
        new Thread(() -> photos.forEach(photo -> photo.show("Small", read(photo.path, photos.size())))).start();
        addMouseListener(new MouseAdapter() {
            public void mousePressed(MouseEvent event) {
                FxRunAsync.Execute(() -> inFront = click(event.getX() * 1.5, event.getY() * 1.5));
            }
        });
    }

    /** Runs on the render thread, where no call has to wait, and answers the photo that is in front from now on. */
    private Photo click(double x, double y) {
        if (inFront != null) {
            inFront.place.sendToFront(); // of the other places
            inFront.glideTo(inFront.place, 0);
            return null;
        }
        Photo next = Collections.min(photos, Comparator.comparingDouble(photo -> {
            Point3F middle = photo.place.getWorldPosition();
            return Math.hypot(middle.x - x, middle.y - y);
        }));
        next.glideTo((FxSceneContainer) wall.getChild("Front"), 1);
        photos.forEach(photo -> photo.show("Large", null)); // or each would stay in memory
        new Thread(() -> next.show("Large", read(next.path, 1))).start();
        return next;
    }

    /** The photo, upright, with the pixels of that share of the screen at most; null if it cannot be read. */
    private static Bitmap read(String path, int share) {
        Bitmap photo = BitmapLoader.DecodeFile(path);
        if (photo == null) {
            return null;
        }
        double scale = Math.min(1, Math.sqrt(1280.0 * 720 / share / photo.getWidth() / photo.getHeight()));
        photo = Bitmap.createScaledBitmap(photo, (int) Math.ceil(scale * photo.getWidth()),
                (int) Math.ceil(scale * photo.getHeight()), true);
        for (int turns = List.of(1, 6, 3, 8).indexOf(BitmapLoader.GetFileRotation(path)); turns > 0; --turns) {
            int width = photo.getWidth();
            int height = photo.getHeight();
            int[] pixels = new int[width * height];
            photo.getPixels(pixels, 0, width, 0, 0, width, height);
            photo = Bitmap.createBitmap(height, width, Bitmap.Config.ARGB_8888);
            for (int y = 0; y < height; ++y) {
                photo.setPixels(pixels, y * width, 1, height - 1 - y, 0, 1, width); // a row as a column
            }
        }
        return photo;
    }

    protected void paintComponent(Graphics graphics) {
        Screen.Picture newest = screen.getNewest();
        if (newest != null) {
            BufferedImage picture = new BufferedImage(1280, 720, BufferedImage.TYPE_INT_RGB);
            int[] pixels = ((DataBufferInt) picture.getRaster().getDataBuffer()).getData();
            newest.bitmap().getPixels(pixels, 0, 1280, 0, 0, 1280, 720);
            newest.bitmap().recycle();
            graphics.drawImage(picture, 0, 0, null);
        }
    }

    public static void main(String[] arguments) {
        File[] files = arguments.length < 2 ? null : new File(arguments[1]).listFiles(
                (folder, name) -> name.matches("(?i).*\\.(jpe?g|png|webp|gif|bmp|tiff?)"));
        if (files == null || files.length == 0) {
            System.err.println("Name the folder of the scenes, and one that has photos");
            System.exit(1);
        }
        JFrame window = new JFrame("Photo wall");
        window.setDefaultCloseOperation(JFrame.EXIT_ON_CLOSE);
        window.setResizable(false);
        window.add(new PhotoWall(arguments[0], Arrays.stream(files).sorted().limit(200).toList()));
        window.pack();
        window.setVisible(true);
    }
}
