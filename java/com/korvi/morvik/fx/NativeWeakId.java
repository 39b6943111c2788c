package com.korvi.morvik.fx;

import com.korvi.morvik.NativeLibrary;

/** Names a native object without pointing at it. Once stale, an id stays so for ever. Any thread. */
public final class NativeWeakId {
    static {
        NativeLibrary.load();
    }

    /** Names no object. */
    static final NativeWeakId NONE = new NativeWeakId(0, 0);

    final int mIdValue;
    final int mIdCode;

    NativeWeakId(int index, int code) {
        mIdValue = index;
        mIdCode = code;
    }

    /** Whether the object is gone, or was disposed of. */
    public boolean isInvalid() {
        return isNativeWeakIdInvalid(mIdValue, mIdCode);
    }

    /**
     * Makes every wrapper in the process invalid, releases the objects that only Java held, and cancels the calls that
     * wait for the render thread. It waits itself for what that is doing now.
     */
    public static native void disposeAllNativeWeakId();

    static native boolean isNativeWeakIdInvalid(int index, int code);

    @Override
    public boolean equals(Object other) {
        return other instanceof NativeWeakId id && id.mIdValue == mIdValue && id.mIdCode == mIdCode;
    }

    @Override
    public int hashCode() {
        return mIdCode;
    }

    @Override
    public String toString() {
        return "index=" + mIdValue + ", code=" + mIdCode;
    }
}
