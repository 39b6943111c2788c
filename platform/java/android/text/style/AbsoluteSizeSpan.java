package android.text.style;

/** Sets the height of the text, in pixels. */
public class AbsoluteSizeSpan extends CharacterStyle {
    private final int mSize;

    public AbsoluteSizeSpan(int size) {
        mSize = size;
    }

    public int getSize() {
        return mSize;
    }
}
