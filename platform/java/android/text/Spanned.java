package android.text;

/** A text with objects attached to ranges of it. Indices count UTF-16 units, and a range may be empty. */
public interface Spanned extends CharSequence {
    /** The spans of that class that overlap or touch the range, in the order in which they were attached. */
    <T> T[] getSpans(int start, int end, Class<T> type);

    /** -1 when the span is not attached. */
    int getSpanStart(Object span);

    /** -1 when the span is not attached. */
    int getSpanEnd(Object span);
}
