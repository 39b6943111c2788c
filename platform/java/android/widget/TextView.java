package android.widget;

/** A view of a text. The library only looks its buffer type up. */
public class TextView {
    /** How a view keeps its text. */
    public enum BufferType {}
}
