package android.text.style;

/** A span that changes how characters look. */
public abstract class CharacterStyle {}
