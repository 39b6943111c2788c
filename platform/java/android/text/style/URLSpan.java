package android.text.style;

/** Makes the text a link. It looks none the different for it. */
public class URLSpan extends CharacterStyle {
    private final String mURL;

    public URLSpan(String url) {
        mURL = url;
    }

    public String getURL() {
        return mURL;
    }
}
