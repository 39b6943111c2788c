package android.text;

import java.lang.reflect.Array;
import java.util.ArrayList;
import java.util.IdentityHashMap;
import java.util.List;
import java.util.Map;
import java.util.Objects;

/** A fixed text whose spans can change. It belongs to one thread at a time. */
public class SpannableString implements Spanned {
    private record Range(int start, int end) {}

    private static final Range NOT_ATTACHED = new Range(-1, -1);

    private final String mText;
    private final List<Object> mSpans = new ArrayList<>();
    private final Map<Object, Range> mRanges = new IdentityHashMap<>();

    /** Takes over the spans of a source that has any. */
    public SpannableString(CharSequence source) {
        this(source, 0, source.length());
    }

    private SpannableString(CharSequence source, int start, int end) {
        mText = source.toString().substring(start, end);
        if (source instanceof Spanned spanned) {
            for (Object span : spanned.getSpans(start, end, Object.class)) {
                int spanStart = Math.max(spanned.getSpanStart(span), start);
                int spanEnd = Math.min(spanned.getSpanEnd(span), end);
                setSpan(span, spanStart - start, spanEnd - start, 0);
            }
        }
    }

    /**
     * Attaches the span, or moves it if it is attached. The flags tell how a span grows with its text, and so mean
     * nothing here.
     *
     * @throws IndexOutOfBoundsException when the range is not one of the text
     */
    public final void setSpan(Object span, int start, int end, int flags) {
        Objects.checkFromToIndex(start, end, mText.length());
        if (mRanges.put(Objects.requireNonNull(span), new Range(start, end)) == null) {
            mSpans.add(span);
        }
    }

    @Override
    public <T> T[] getSpans(int start, int end, Class<T> type) {
        List<T> found = new ArrayList<>();
        for (Object span : mSpans) {
            Range range = mRanges.get(span);
            if (type.isInstance(span) && range.start <= end && range.end >= start) {
                found.add(type.cast(span));
            }
        }
        @SuppressWarnings("unchecked")
        T[] array = (T[]) Array.newInstance(type, found.size());
        return found.toArray(array);
    }

    @Override
    public int getSpanStart(Object span) {
        return mRanges.getOrDefault(span, NOT_ATTACHED).start;
    }

    @Override
    public int getSpanEnd(Object span) {
        return mRanges.getOrDefault(span, NOT_ATTACHED).end;
    }

    @Override
    public int length() {
        return mText.length();
    }

    @Override
    public char charAt(int index) {
        return mText.charAt(index);
    }

    @Override
    public CharSequence subSequence(int start, int end) {
        return new SpannableString(this, start, end);
    }

    @Override
    public String toString() {
        return mText;
    }
}
