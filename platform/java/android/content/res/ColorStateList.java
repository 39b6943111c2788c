package android.content.res;

/** The colours of a text in its states. Here a text has one state, and so one colour, as 0xAARRGGBB. */
public class ColorStateList {
    private final int mColor;

    private ColorStateList(int color) {
        mColor = color;
    }

    public static ColorStateList valueOf(int color) {
        return new ColorStateList(color);
    }

    public int getDefaultColor() {
        return mColor;
    }
}
