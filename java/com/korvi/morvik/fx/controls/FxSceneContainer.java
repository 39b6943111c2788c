package com.korvi.morvik.fx.controls;

import com.korvi.morvik.fx.FxControlsAnimation;
import com.korvi.morvik.fx.FxObject;
import com.korvi.morvik.fx.FxScene;
import com.korvi.morvik.fx.FxTimelineControl;

/**
 * A slot in a scene that shows another scene in the middle of its area.
 *
 * <p>Any thread may call it; the calls wait for the render thread. No frame is drawn between the changes of a batch,
 * which skips the containers that are null or gone, or lie past the end of its second array.
 */
public class FxSceneContainer extends FxTimelineControl {
    protected FxSceneContainer(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** Null when it shows none. */
    public native FxScene getScene();

    /**
     * Shows the scene in the place of the last, and takes it from wherever it is now. Does nothing for null. The scene
     * is centred by the size that it has then. When layout changes the container's size, the scene's follows only if
     * its file has it stretch.
     */
    public native void setScene(FxScene scene);

    public native void removeScene();

    /** Hands the scene to a container or another timeline control. Any other target leaves it without a parent. */
    public native void moveScene(FxObject target);

    /**
     * Takes the scene from the container that shows it; the animation has it glide here. What this one shows is removed
     * at once, but if that glides itself, it is seen until it has arrived or goes elsewhere. The same happens in the
     * old container when the scene goes back. Null for a scene that no container shows, or that this one lies in.
     *
     * <p>To swap two scenes, first make an animation of one to a third container, and keep it open, but do not play it.
     */
    public native FxControlsAnimation createControlAnimation(float seconds, FxScene scene);

    public static native void batchSetScenes(FxSceneContainer[] containers, FxScene[] scenes);

    public static native void batchRemoveScenes(FxSceneContainer[] containers);

    public static native void batchMoveScenes(FxSceneContainer[] containers, FxObject[] targets);
}
