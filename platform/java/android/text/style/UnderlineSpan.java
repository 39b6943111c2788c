package android.text.style;

/** Underlines the text. */
public class UnderlineSpan extends CharacterStyle {}
