package android.text.style;

/** Strikes the text through. */
public class StrikethroughSpan extends CharacterStyle {}
