package com.korvi.morvik.fx;

import com.korvi.morvik.NativeLibrary;
import java.lang.ref.Cleaner;

/**
 * The base of the peers that hold one reference to a native object by a handle. Close each when done with it, or it is
 * closed some time after it became unreachable. Any thread.
 */
public abstract class NativeReference implements AutoCloseable {
    static {
        NativeLibrary.load();
    }

    private final Cleaner.Cleanable mHold;

    /** What the natives read; 0 once closed. */
    private volatile int handle;

    /** For the library, whose own hold on the handle ends when the constructor returns. */
    protected NativeReference(int handle) {
        this.handle = handle;
        addReference(handle);
        mHold = Cleanup.CLEANER.register(this, () -> removeReference(handle));
    }

    /** Gives the reference back. Does nothing the second time. */
    @Override
    public void close() {
        handle = 0;
        mHold.clean();
    }

    /** Returns the object's new count of references, or 0 for an unknown handle. */
    static native int addReference(int handle);

    /** Returns the object's new count of references, or 0 for an unknown handle. */
    static native int removeReference(int handle);
}
