package android.text.style;

/** Sets the font family. */
public class TypefaceSpan extends CharacterStyle {
    private final String mFamily;

    public TypefaceSpan(String family) {
        mFamily = family;
    }

    public String getFamily() {
        return mFamily;
    }
}
