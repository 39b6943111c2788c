package com.korvi.morvik.fx;

import com.korvi.morvik.fx.controls.FxStreamingTexture;
import com.korvi.morvik.fx.controls.FxVideoTexture;

/** Puts images on a mesh, in the place of one of its textures. Any thread may call it. */
public class FxTextureBinding extends FxBase {
    /** The mesh keeps its scale. */
    public static final int SCALE_KEEP = -1;

    /** The mesh gets back the scale that it had before any image changed it. */
    public static final int SCALE_RESTORE = 0;

    /** The mesh grows by the image's size over that of its own texture; its depth follows its width. */
    public static final int SCALE_TO_IMAGE = 1;

    protected FxTextureBinding(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /**
     * Returns at once. Null changes nothing.
     *
     * @throws IllegalArgumentException for a mode that is none of the SCALE constants; the image is still set
     */
    public native void setImage(FxImage image, int mode);

    /** Always null: a mesh's texture cannot be turned into a control. */
    public native FxStreamingTexture convertToStreamingTexture();

    /** Always null. */
    public native FxVideoTexture convertToVideoTexture();
}
