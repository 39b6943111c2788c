package com.korvi.morvik.fx;

import android.content.Context;
import android.graphics.Bitmap;
import android.view.Surface;

/**
 * One rendering surface of the host, and the root of the scenes that are drawn on it. Frames are drawn only while
 * something changes. Keep the view in a field: it ends, and unloads its scenes, soon after its last wrapper is closed
 * or collected. To wait until it is off its surface, set that to null first.
 *
 * <pre>{@code
 * try (FxViewObject view = FxViewObject.create(null);
 *         FxSceneLoader loader = FxSceneLoader.create("title.tln")) {
 *     view.setSurface(surface, FxViewObject.FORMAT_RGBA_8888, width, height, width, height);
 *     FxScene scene = view.createScene(loader, true);
 *     ...
 * }
 * }</pre>
 *
 * <p>Any thread may call it; the calls wait for the render thread unless they say otherwise.
 */
public class FxViewObject extends FxObject {
    public static final int FORMAT_RGBA_8888 = 1;
    public static final int FORMAT_RGBX_8888 = 2;
    public static final int FORMAT_RGB_888 = 3;
    public static final int FORMAT_RGB_565 = 4;

    /** The first finger comes down. */
    public static final int ACTION_DOWN = 0;
    /** The last finger lifts, which ends every stroke. */
    public static final int ACTION_UP = 1;

    public static final int ACTION_MOVE = 2;
    public static final int ACTION_CANCEL = 3;
    /** Counts as a move. */
    public static final int ACTION_OUTSIDE = 4;

    public static final int ACTION_POINTER_DOWN = 5;
    public static final int ACTION_POINTER_UP = 6;

    public static final int SENSOR_ALL = -1;
    public static final int SENSOR_ACCELEROMETER = 1;
    public static final int SENSOR_MAGNETIC_FIELD = 2;
    public static final int SENSOR_ORIENTATION = 3;
    public static final int SENSOR_GYROSCOPE = 4;
    public static final int SENSOR_LIGHT = 5;
    public static final int SENSOR_PRESSURE = 6;
    public static final int SENSOR_TEMPERATURE = 7;
    public static final int SENSOR_PROXIMITY = 8;

    protected FxViewObject(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /**
     * A view that draws as soon as it has a surface; null when the host cannot start.
     *
     * @param javaView may be null, and is not kept alive. With one, the caller counts as the UI thread, whose waits for
     *     the render thread are measured.
     */
    public static native FxViewObject create(FxView javaView);

    /** Forgets the Java view. Does not wait, and does nothing once closed. */
    public native void clearJavaView();

    /**
     * Gives the whole library the application's settings, files and strings, and this view its thresholds for gestures.
     * The packages of {@link #setPackageResourcePath} are forgotten.
     */
    public native void setJavaContext(Context context);

    /**
     * Registers another package in which scene files are looked for. The newest is tried first, and naming one again
     * does not make it newer. Does not wait.
     */
    public static native void setPackageResourcePath(String path);

    /**
     * Says where to draw from now on. Once this returns, the surface before is not drawn to again.
     *
     * @param surface that of a {@link com.korvi.platform.Screen}; null when it has gone away: the scenes play on
     *     unseen, though futures take them for shown, or stand still if a size is 0
     * @param format one of the {@code FORMAT} constants
     * @param viewportWidth with the height, the size of the surface itself: a window of another size needs a new screen
     * @param viewWidth with the height, the size in which touches are reported and scenes are measured
     */
    public native void setSurface(
            Surface surface, int format, int viewportWidth, int viewportHeight, int viewWidth, int viewHeight);

    /** Stops the view's time, and its drawing. Does not wait, and does nothing once closed. */
    public native void pauseRendering();

    /** Does not wait. */
    public native void resumeRendering();

    /** What the next frames are drawn over; at first transparent black. */
    public native void setClearColor(int argb);

    /** The folder for the shader cache. It counts only before the first view gets its surface. */
    public native void setDeviceCachePath(String path);

    /** Whether nodes outside the viewport are left out. Does nothing before a view has had a surface. */
    public static native void enableViewportCulling(boolean enable);

    /** What was drawn last, in whichever view; null when nothing was, or when its surface has gone since. */
    public static native Bitmap captureBackBuffer();

    /**
     * Asks for a frame, and delivers it on the render thread; the last one while every view is paused, and null when it
     * cannot be read, as without a surface. Does not wait.
     */
    public static FxFuture<Bitmap> captureNextFrame() {
        FxFuture<Bitmap> future = new FxFuture<>();
        nativeCaptureBackBuffer(future);
        return future;
    }

    private static native void nativeCaptureBackBuffer(FxFuture<Bitmap> future);

    /** Loads a scene and adds it as {@link #addScene} does. Null when it does not load. */
    public native FxScene createScene(FxSceneLoader loader, boolean visible);

    /**
     * Shows the scene over those that the view has already. To bring it to the front later, remove it and add it again.
     *
     * @throws IllegalArgumentException for a scene that a view or a container shows already
     */
    public native void addScene(FxScene scene);

    /** The scene stays loaded, and may be added again. */
    public native void removeScene(FxScene scene);

    /**
     * Adds a file's assets to those that all scenes share; false when it does not load, or names a file that is
     * missing in the shared folder of the themes, which have to be read before.
     *
     * <p>They do not stay for good: a clip goes with the last scene that uses it, and one that no scene uses yet goes
     * with the next that is unloaded. To use it after that, load the file again.
     */
    public native boolean loadLibraries(String path);

    /**
     * Queues what a pointer did; the controls hear of it after the next frame. Does not wait.
     *
     * <p>The library's own controls do nothing with it. To learn what was tapped, compare the place with the {@link
     * FxNodeControl#getWorldPosition} and {@link FxNodeControl#getSize} of what may have been. The first line of a text
     * label stands on its position. What is tilted or seen through a camera shows in another size than it has: there,
     * the positions of small controls at its corners tell.
     *
     * @return false for an action that is none of the {@code ACTION} constants
     */
    public native boolean onTouchEvent(int action, int pointerId, float x, float y);

    /**
     * Hands a sensor's values to the controls that want them, inside this call.
     *
     * @return false for a type that is none of the {@code SENSOR} constants, and unless there are one to three values
     */
    public native boolean onSensorChanged(int type, float[] values);

    /** The view's name, by which the live preview tells it from others. */
    public native void setLivePreviewDescription(String text);

    /**
     * Has the live-preview plug-in listen on the port; false without the plug-in.
     *
     * @param options is not used
     */
    public native boolean initLivePreviewHost(int options, int port);

    /** Waits, without a limit, until the authoring tool has connected. Returns at once without the plug-in. */
    public native void waitForLivePreviewConnected();

    public static native void shutdownLivePreviewHost();

    /** As {@link FxPerfLog#perfReportsEnabled}. */
    public static native boolean perfReportsEnabled();

    /** As {@link FxPerfLog#writePerfReport}. */
    public static native boolean writePerfReport(String path);
}
