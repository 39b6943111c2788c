package android.graphics;

/** A point in whole pixels. The library only looks the class up. */
public class Point {}
