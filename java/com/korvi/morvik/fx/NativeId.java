package com.korvi.morvik.fx;

import com.korvi.morvik.NativeLibrary;
import java.lang.ref.Cleaner;

/**
 * The base of the wrappers of native objects. Only the library makes wrappers, a new one each time it hands an object
 * out; those of one object are equal. Close each when done with it, or it is closed some time after it became
 * unreachable.
 *
 * <p>Unless a method says otherwise, any thread may call it. One that returns something usually waits for the render
 * thread, so do not call it while holding a lock that a listener needs. To close or dispose of something never waits. A
 * wrapper that is closed, or whose object is gone, throws {@link NullPointerException}.
 */
public abstract class NativeId implements AutoCloseable {
    static {
        NativeLibrary.load();
    }

    private final NativeWeakId mIdentity;
    private final boolean mStrong;
    private final Cleaner.Cleanable mHold;

    /** What the natives read. */
    private volatile NativeWeakId mNativeWeakId;

    /** For the library, which has counted this wrapper as a holder of the id. */
    protected NativeId(int index, int code, boolean strong) {
        mIdentity = new NativeWeakId(index, code);
        mNativeWeakId = mIdentity;
        mStrong = strong;
        mHold = Cleanup.CLEANER.register(this, () -> closeNativeWeakId(index, code));
    }

    /** Whether the wrapper is open and its object is still there. */
    public final boolean isValid() {
        return !mNativeWeakId.isInvalid();
    }

    /** Whether an open wrapper keeps the object alive. If not, the object lives as long as its native owner. */
    public final boolean isStrong() {
        return mStrong;
    }

    /**
     * Lets go of the object; its other wrappers stay valid. Returns at once: an object that nobody holds any more ends on
     * the render thread, before whatever the caller asks for next. Does nothing the second time.
     */
    @Override
    public void close() {
        mNativeWeakId = NativeWeakId.NONE;
        mHold.clean();
    }

    /** Closes all wrappers of the object at once, and returns as {@link #close} does. */
    public final void dispose() {
        NativeWeakId id = mNativeWeakId;
        disposeNativeWeakId(id.mIdValue, id.mIdCode);
        close();
    }

    /**
     * Closes all wrappers of the object, and of everything below it in the tree. To walk that, it waits for the render
     * thread.
     */
    public final void treeDispose() {
        NativeWeakId id = mNativeWeakId;
        treeDisposeNativeWeakId(id.mIdValue, id.mIdCode);
        close();
    }

    @Override
    public final boolean equals(Object other) {
        return other instanceof NativeId wrapper && wrapper.mIdentity.equals(mIdentity);
    }

    @Override
    public final int hashCode() {
        return mIdentity.hashCode();
    }

    @Override
    public String toString() {
        return getClass().getSimpleName() + "(" + mIdentity + ")";
    }

    private static native void closeNativeWeakId(int index, int code);

    private static native void disposeNativeWeakId(int index, int code);

    private static native void treeDisposeNativeWeakId(int index, int code);
}
