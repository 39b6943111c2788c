package com.korvi.morvik.fx;

import static com.korvi.morvik.fx.FxViewObject.FORMAT_RGBA_8888;

import com.korvi.platform.Screen;

/** A program that shows a scene, keeps its shaders in a folder, and ends in the way that its last argument names. */
final class Showing {
    private Showing() {}

    public static void main(String[] arguments) throws Exception {
        FxViewObject view = FxViewObject.create(sound -> {});
        view.setDeviceCachePath(arguments[1]);
        view.createScene(FxSceneLoader.create(arguments[0]), true);
        view.setSurface(new Screen(64, 48).getSurface(), FORMAT_RGBA_8888, 64, 48, 64, 48);
        FxViewObject.captureNextFrame().join();
        Ending.end(arguments[2]);
    }
}
