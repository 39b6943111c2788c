package android.text.style;

/** Sets the colour of the text. */
public class ForegroundColorSpan extends CharacterStyle {}
