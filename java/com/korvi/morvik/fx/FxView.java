package com.korvi.morvik.fx;

/** The part of an application's user interface that shows an {@link FxViewObject}. */
public interface FxView {
    int SOUND_CLICK = 0;
    int SOUND_NAVIGATION_LEFT = 1;
    int SOUND_NAVIGATION_UP = 2;
    int SOUND_NAVIGATION_RIGHT = 3;
    int SOUND_NAVIGATION_DOWN = 4;

    /** A control asks for one of the sounds above, usually on the render thread. What this throws is only logged. */
    void playSoundEffect(int effect);
}
