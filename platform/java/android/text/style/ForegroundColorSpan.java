package android.text.style;

/** Sets the colour of the text, as 0xAARRGGBB. */
public class ForegroundColorSpan extends CharacterStyle {
    private final int mColor;

    public ForegroundColorSpan(int color) {
        mColor = color;
    }

    public int getForegroundColor() {
        return mColor;
    }
}
