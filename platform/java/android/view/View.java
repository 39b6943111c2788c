package android.view;

/** A part of an application's screen. The library only looks the class and its listener up. */
public class View {
    /** Hears of the keys that are pressed in a view. */
    public interface OnKeyListener {}
}
