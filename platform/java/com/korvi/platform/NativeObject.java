package com.korvi.platform;

import java.lang.ref.Cleaner;

/**
 * A Java object that owns an entry in the platform library's table of native objects. The entry goes when the object
 * is disposed of or collected. A native that is still at work then keeps its object; later ones find none.
 */
public abstract class NativeObject {
    private static final Cleaner CLEANER = Cleaner.create();

    static {
        PlatformLibrary.load();
        nativeInitialize();
    }

    private final long mHandle;
    private final Cleaner.Cleanable mEntry;
    private volatile boolean mDisposed;

    /** Takes over a handle that a native has just made. */
    protected NativeObject(long handle) {
        mHandle = handle;
        mEntry = CLEANER.register(this, () -> nativeRemove(handle));
    }

    /** Lets go of the native object now. A second call does nothing. */
    protected final void dispose() {
        mDisposed = true;
        mEntry.clean();
    }

    protected final boolean isDisposed() {
        return mDisposed;
    }

    private static native void nativeInitialize();

    private static native void nativeRemove(long handle);
}
