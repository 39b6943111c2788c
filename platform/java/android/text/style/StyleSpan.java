package android.text.style;

/** Makes the text bold or italic. */
public class StyleSpan extends CharacterStyle {}
