package android.graphics;

/** How to draw. The library only looks the class up. */
public class Paint {}
