package android.text.method;

/** Turns keys into changes of a text. The library only looks the class up. */
public interface KeyListener {}
