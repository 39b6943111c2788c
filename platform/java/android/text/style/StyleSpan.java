package android.text.style;

/** Makes the text bold or italic. The style is a sum of BOLD and ITALIC. */
public class StyleSpan extends CharacterStyle {
    public static final int BOLD = 1;
    public static final int ITALIC = 2;

    private final int mStyle;

    public StyleSpan(int style) {
        mStyle = style;
    }

    public int getStyle() {
        return mStyle;
    }
}
