package android.graphics;

/** A rectangle in fractions of pixels. The library only looks the class up. */
public class RectF {}
