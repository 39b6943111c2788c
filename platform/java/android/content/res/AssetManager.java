package android.content.res;

import com.korvi.platform.DeviceFile;
import com.korvi.platform.NativeObject;
import java.io.FileNotFoundException;
import java.io.InputStream;

/** The files of one package. A package is a folder, and an asset's name is its path below that folder. */
public final class AssetManager extends NativeObject {
    private AssetManager(long handle) {
        super(handle);
    }

    /** Null when there is no such folder. */
    public static AssetManager openPackage(String folder) {
        long handle = nativeOpenPackage(folder);
        return handle == 0 ? null : new AssetManager(handle);
    }

    /** The absolute path of the package. */
    public native String getFolder();

    /** The name of the folder, without ".apk". */
    public String getPackageName() {
        String folder = getFolder();
        return folder.substring(folder.lastIndexOf('/') + 1).replaceFirst("\\.apk$", "");
    }

    public boolean contains(String name) {
        return nativeFindFile(name) != null;
    }

    public InputStream open(String name) throws FileNotFoundException {
        String path = nativeFindFile(name);
        if (path == null) {
            throw new FileNotFoundException(name);
        }
        return DeviceFile.open(path);
    }

    private static native long nativeOpenPackage(String folder);

    private native String nativeFindFile(String name);
}
