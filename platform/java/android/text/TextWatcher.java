package android.text;

/** Hears of changes to a text. The library only looks the class up. */
public interface TextWatcher {}
