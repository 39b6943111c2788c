package android.graphics;

/** A transform of the plane. The library only looks the class up. */
public class Matrix {}
