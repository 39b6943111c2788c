package com.korvi.morvik.fx;

/** An object that a scene file has asked for. It lives as long as its scene, whatever wrappers there are of it. */
public class FxControl extends FxObject {
    protected FxControl(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** The view that shows the control, or null. Any thread; waits for the render thread. */
    public native FxViewObject getViewObject();
}
