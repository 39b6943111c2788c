package android.content.res;

/** The colours of a text in its states. */
public class ColorStateList {}
