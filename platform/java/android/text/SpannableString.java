package android.text;

/** A fixed text whose spans can change. */
public class SpannableString {}
