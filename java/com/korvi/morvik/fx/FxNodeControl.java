package com.korvi.morvik.fx;

import android.graphics.PointF;
import com.korvi.morvik.Point3F;

/**
 * A control that stands for one node of a scene.
 *
 * <p>Any thread may call it. Setters return at once; a getter waits for the render thread, and sees what its setter was
 * given before.
 */
public class FxNodeControl extends FxControl {
    protected FxNodeControl(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    public native boolean getVisibility();

    public void setVisibility(boolean visible) {
        setVisibilityNative(visible, null, null);
    }

    /**
     * Shows or hides the node, and reports back on the render thread. Either future may be null.
     *
     * @param onSet gets true when the node has been changed
     * @param onFrame gets true when the change is on screen, and false when there is no frame to wait for: the view
     *     does not render or has neither a surface nor a size, or the last call asked for the same, which at first
     *     counts as hidden
     */
    public void setVisibility(boolean visible, FxFuture<Boolean> onSet, FxFuture<Boolean> onFrame) {
        setVisibilityNative(visible, onSet, onFrame);
    }

    /** The colour that is laid over the node, and over all below it that has none of its own, as 0xAARRGGBB. */
    public native int getHighlight();

    /** Red, green and blue must be multiplied by the alpha already: half-clear white is 0x80808080. */
    public native void setHighlight(int argb);

    /** Draws the node over its siblings. */
    public native void sendToFront();

    /** Draws the node under its siblings. */
    public native void sendToBack();

    /** Within the node's parent. */
    public native Point3F getPosition();

    /**
     * Does nothing for null, or where the scene animates the position: there only {@link #beginLayoutSession} moves the
     * node.
     */
    public native void setPosition(Point3F position);

    /** Within the view, in the units of its touches, as of the last frame; z is the depth in the scene. */
    public native Point3F getWorldPosition();

    /**
     * The width and height that the node was designed with, or those of a label's text as it was last laid out. What a
     * layout session adds is not in them.
     */
    public native PointF getSize();

    /** Access to what layout adds to the node's position and size. Null for a control without a node. */
    public native FxLayoutSession beginLayoutSession();

    /** Does not wait, and so may not have seen the last {@link #setTouchFilter} yet. */
    public native boolean getTouchFilter();

    /** While it is on, neither the control nor those below it hear touches. */
    public native void setTouchFilter(boolean filter);

    private native void setVisibilityNative(boolean visible, FxFuture<Boolean> onSet, FxFuture<Boolean> onFrame);
}
