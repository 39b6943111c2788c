package android.text;

/** A text that can change. The library only looks the class up. */
public interface Editable {}
