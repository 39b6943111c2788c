package com.korvi.morvik.fx;

/** The peer of a native pace maker, for those who have a beat of their own, such as a display's. */
public final class FxPaceMaker extends NativeReference {
    private FxPaceMaker(int handle) {
        super(handle);
    }

    /** Gives one tick now. Any thread; does not wait. */
    public native void notifyEvents();
}
