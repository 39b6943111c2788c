package android.text;

/** A text with objects attached to ranges of it. */
public interface Spanned extends CharSequence {}
