package android.os;

/** The running process. The library only looks the class up. */
public class Process {}
