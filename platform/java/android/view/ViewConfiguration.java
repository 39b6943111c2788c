package android.view;

import android.content.Context;

/** The thresholds that tell gestures apart. Times are in milliseconds. */
public final class ViewConfiguration {
    private static final int LONG_PRESS_TIMEOUT = 500;
    private static final int TAP_TIMEOUT = 100;
    private static final int DOUBLE_TAP_TIMEOUT = 300;
    private static final int TOUCH_SLOP = 8;
    private static final int MINIMUM_FLING_VELOCITY = 50;

    private final float mDensity;

    private ViewConfiguration(float density) {
        mDensity = density;
    }

    public static ViewConfiguration get(Context context) {
        return new ViewConfiguration(context == null ? 1 : context.getDensity());
    }

    /** How many pixels a finger may wander and still be tapping. */
    public int getScaledTouchSlop() {
        return Math.round(TOUCH_SLOP * mDensity);
    }

    /** In pixels per second. */
    public int getScaledMinimumFlingVelocity() {
        return Math.round(MINIMUM_FLING_VELOCITY * mDensity);
    }

    public static int getLongPressTimeout() {
        return LONG_PRESS_TIMEOUT;
    }

    public static int getTapTimeout() {
        return TAP_TIMEOUT;
    }

    public static int getDoubleTapTimeout() {
        return DOUBLE_TAP_TIMEOUT;
    }
}
