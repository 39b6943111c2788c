package com.korvi.morvik.fx;

/** One rendering surface of the host, and the root of the scenes that are drawn on it. */
public class FxViewObject extends FxObject {
    protected FxViewObject(int index, int code, boolean strong) {
        super(index, code, strong);
    }
}
