package com.korvi.morvik.fx.controls;

import com.korvi.morvik.fx.FxMeshAnimation;
import com.korvi.morvik.fx.FxNodeControl;
import com.korvi.morvik.fx.FxTextureBinding;

/**
 * A mesh of a scene, with its skeletal animations and its texture. What the mesh does not have is null.
 *
 * <p>Any thread may call it; the calls wait for the render thread.
 */
public class FxMesh extends FxNodeControl {
    public static final int TEXTURE_MAP_NONE = -1;
    public static final int TEXTURE_MAP_DIFFUSE = 0;

    protected FxMesh(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    public native int getMeshAnimationCount();

    public native FxMeshAnimation getMeshAnimationByIndex(int index);

    /** Case counts. */
    public native FxMeshAnimation getMeshAnimationByName(String name);

    /**
     * The binding lasts as long as this control.
     *
     * @throws IllegalArgumentException for a type that is none of the TEXTURE_MAP constants
     */
    public native FxTextureBinding getTextureBindingByType(int type);
}
