package android.text.style;

/** Sets the height of the text. */
public class AbsoluteSizeSpan extends CharacterStyle {}
