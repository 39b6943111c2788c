package com.korvi.morvik.fx;

/**
 * A picture for controls to show; {@link FxImageManager} makes them. It lives while an open peer or a control holds it.
 * Any thread.
 */
public class FxImage extends NativeReference {
    protected FxImage(int handle) {
        super(handle);
    }

    /**
     * Lets the four edges fade out, so that the picture looks smooth when it is turned. This changes it for all who
     * share it, and is possible only before it is first drawn. A picture that was made from a path always keeps its
     * edges.
     *
     * @param level how many lines fade, from 0 to 3
     * @return 1 when it is done, or was before, and 0 when it cannot be
     * @throws NullPointerException once closed
     */
    public native int applyStaticAntiAlias(int level);
}
