package android.app;

/** A screen of an application. The library only looks the class up. */
public class Activity {}
