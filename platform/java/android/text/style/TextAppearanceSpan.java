package android.text.style;

/** Sets font, height, colour and style at once. */
public class TextAppearanceSpan extends CharacterStyle {}
