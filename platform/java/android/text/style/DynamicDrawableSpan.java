package android.text.style;

/** Shows a drawable in place of the text. */
public abstract class DynamicDrawableSpan extends CharacterStyle {}
