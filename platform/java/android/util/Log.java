package android.util;

import com.korvi.platform.PlatformLibrary;

/** Writes to the log that native code writes to. */
public final class Log {
    private static final int DEBUG = 3;
    private static final int WARN = 5;
    private static final int ERROR = 6;

    static {
        PlatformLibrary.load();
    }

    private Log() {}

    public static void d(String tag, String message) {
        println(DEBUG, tag, message);
    }

    public static void w(String tag, String message) {
        println(WARN, tag, message);
    }

    public static void e(String tag, String message) {
        println(ERROR, tag, message);
    }

    private static native void println(int priority, String tag, String message);
}
