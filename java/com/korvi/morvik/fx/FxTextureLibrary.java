package com.korvi.morvik.fx;

import android.content.res.AssetManager;
import com.korvi.morvik.NativeLibrary;

/**
 * Makes content files sources of textures and nine-patches for all scenes; each is read when its id is first asked for. The
 * source at index 0 is asked first, and a negative index, or one past the end, means last. A file that is a source
 * already is only moved.
 *
 * <p>Any thread. The files are opened later, but before any scene that the thread reads next, and a failure is only
 * logged: false means that the host cannot start. Sprites that lack their texture appear once it has come.
 */
public final class FxTextureLibrary {
    static {
        NativeLibrary.load();
    }

    private FxTextureLibrary() {}

    public static native boolean addLibraryFromFile(String path, int index);

    public static native boolean addLibraryFromAPK(String apkPath, String assetName, int index);

    /** The package's name only tells this source from others. */
    public static native boolean addLibraryFromAssetManager(
            AssetManager assets, String apkName, String assetName, int index);

    /**
     * Adds several, and then has all sprites that are on show look their textures up again. A file of the asset's name
     * in the designer folder is preferred. Arrays of different lengths add nothing.
     */
    public static native boolean addLibrariesFromAPK(String[] apkPaths, String[] assetNames, int[] indices);

    /** As {@link #addLibrariesFromAPK}. */
    public static native boolean addLibrariesFromAssetManager(
            AssetManager[] assets, String[] apkNames, String[] assetNames, int[] indices);
}
