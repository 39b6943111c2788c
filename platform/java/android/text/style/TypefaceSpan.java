package android.text.style;

/** Sets the font family. */
public class TypefaceSpan extends CharacterStyle {}
