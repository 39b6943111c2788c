package com.korvi.morvik.tilano;

import android.graphics.Bitmap;
import android.graphics.BitmapFactory;
import com.korvi.platform.DeviceFile;
import java.io.IOException;
import java.io.InputStream;
import java.util.Arrays;
import java.util.Map;

/** Opens photos for the engine, which calls both methods by name, on its loading threads. */
public final class BitmapLoader {
    private static final int UPRIGHT = 1;
    private static final int LAST_ORIENTATION = 8; // other numbers mean nothing

    // The engine only turns pictures. These orientations are a mirroring from left to right, and then such a turn.
    private static final Map<Integer, Integer> TURNS_AFTER_MIRRORING = Map.of(2, UPRIGHT, 4, 3, 5, 8, 7, 6);

    // Subsampling skips pixels where scaling would average them, so the photos of common cameras stay below this.
    private static final int MAX_PIXELS = 25_000_000;

    private BitmapLoader() {}

    /** The turn that sets {@link #DecodeFile}'s picture upright, as an EXIF orientation: 1 (none), 3, 6 or 8. */
    public static int GetFileRotation(String path) {
        int orientation = readOrientation(path);
        return TURNS_AFTER_MIRRORING.getOrDefault(orientation, orientation);
    }

    /** The picture, not turned, and a very large one at a fraction of its size; null when it can't be decoded. */
    public static Bitmap DecodeFile(String path) {
        BitmapFactory.Options options = new BitmapFactory.Options();
        options.inMaxPixels = MAX_PIXELS;
        Bitmap picture = BitmapFactory.decodeFile(path, options);
        if (picture != null && TURNS_AFTER_MIRRORING.containsKey(readOrientation(path))) {
            mirror(picture);
        }
        return picture;
    }

    private static int readOrientation(String path) {
        try (InputStream file = DeviceFile.open(path)) {
            Integer orientation = PhotoExif.readOrientation(file);
            boolean isKnown = orientation != null && orientation >= UPRIGHT && orientation <= LAST_ORIENTATION;
            return isKnown ? orientation : UPRIGHT;
        } catch (IOException e) {
            return UPRIGHT; // the picture may be whole although its metadata is not
        }
    }

    private static void mirror(Bitmap picture) {
        int width = picture.getWidth();
        int[] stored = new int[width];
        int[] mirrored = new int[width];
        for (int y = 0; y < picture.getHeight(); y++) {
            picture.getPixels(stored, 0, width, 0, y, width, 1);
            Arrays.setAll(mirrored, x -> stored[width - 1 - x]);
            picture.setPixels(mirrored, 0, width, 0, y, width, 1);
        }
    }
}
