package com.korvi.morvik.fx;

/**
 * One skeletal animation of a mesh. Playing or placing it eases its weight in among the mesh's other animations;
 * stopping and resetting ease it out where it stands.
 *
 * <p>Any thread may call it; the setters return at once.
 */
public class FxMeshAnimation extends IFxAnimation {
    /** Shares a weight of 1 with the other animations of this mode. */
    public static final int BLEND_NORMALIZED = 0;

    /** Comes on top of the others. */
    public static final int BLEND_ADDITIVE = 1;

    protected FxMeshAnimation(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    public native void setWeightBlendMode(int mode);

    /**
     * The functions are those of {@link Easing}, of which all but the cubic in-out one count as linear here.
     *
     * @throws IllegalArgumentException for a number that is no function; linear is used in its place
     */
    public native void setWeightEasingParameters(
            int easeInFunction, float easeInMilliseconds, int easeOutFunction, float easeOutMilliseconds);
}
