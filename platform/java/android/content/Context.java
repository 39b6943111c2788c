package android.content;

import android.content.res.AssetManager;
import java.nio.file.Path;

/** What the library knows of an application: its package, which is a folder of assets, and its display's density. */
public class Context {
    // Native code holds both this context and its assets only weakly.
    private final AssetManager mAssets;
    private final float mDensity;

    /** @throws IllegalArgumentException when there is no such folder */
    public Context(Path packageFolder) {
        this(packageFolder.toString(), 1);
    }

    /**
     * @param density pixels for each density-independent pixel
     * @throws IllegalArgumentException when there is no such folder
     */
    public Context(String packageFolder, float density) {
        mAssets = AssetManager.openPackage(packageFolder);
        if (mAssets == null) {
            throw new IllegalArgumentException("No package at " + packageFolder);
        }
        mDensity = density;
    }

    public AssetManager getAssets() {
        return mAssets;
    }

    public String getPackageName() {
        return mAssets.getPackageName();
    }

    public String getPackageResourcePath() {
        return mAssets.getFolder();
    }

    public float getDensity() {
        return mDensity;
    }
}
