package com.korvi.morvik.fx;

import com.korvi.morvik.Point3F;

/**
 * The two offsets that layout adds to the position and the size of one node. They stay when the session is closed.
 *
 * <p>Any thread may call it. Setters return at once, and do nothing for null; getters wait for them.
 */
public class FxLayoutSession extends NativeId {
    protected FxLayoutSession(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    public native Point3F getDeltaPosition();

    public native void setDeltaPosition(Point3F offset);

    public native Point3F getDeltaSize();

    /** The node's children follow as their alignments ask. */
    public native void setDeltaSize(Point3F offset);
}
