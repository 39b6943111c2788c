package android.text.style;

import android.content.res.ColorStateList;

/** Sets font, height, colour and style at once. */
public class TextAppearanceSpan extends CharacterStyle {
    private final String mFamily;
    private final int mStyle;
    private final int mSize;
    private final ColorStateList mColor;

    /** A null family or colour, and a size of -1, leave that as it is. The style is that of a {@link StyleSpan}. */
    public TextAppearanceSpan(String family, int style, int size, ColorStateList color) {
        mFamily = family;
        mStyle = style;
        mSize = size;
        mColor = color;
    }

    public String getFamily() {
        return mFamily;
    }

    public int getTextStyle() {
        return mStyle;
    }

    public int getTextSize() {
        return mSize;
    }

    public ColorStateList getTextColor() {
        return mColor;
    }
}
