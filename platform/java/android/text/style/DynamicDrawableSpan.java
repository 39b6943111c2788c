package android.text.style;

import android.graphics.drawable.Drawable;

/** Shows a drawable in place of the text. */
public abstract class DynamicDrawableSpan extends CharacterStyle {
    /** The picture reaches down to the bottom of the line. */
    public static final int ALIGN_BOTTOM = 0;

    /** The picture stands on the baseline. */
    public static final int ALIGN_BASELINE = 1;

    private final int mVerticalAlignment;

    protected DynamicDrawableSpan(int verticalAlignment) {
        mVerticalAlignment = verticalAlignment;
    }

    public abstract Drawable getDrawable();

    public int getVerticalAlignment() {
        return mVerticalAlignment;
    }
}
