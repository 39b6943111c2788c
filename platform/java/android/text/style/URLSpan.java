package android.text.style;

/** Makes the text a link. */
public class URLSpan extends CharacterStyle {}
