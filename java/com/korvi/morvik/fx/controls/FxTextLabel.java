package com.korvi.morvik.fx.controls;

import android.graphics.PointF;
import com.korvi.morvik.fx.FxNodeControl;

/**
 * A text of a scene. Its position is where its first baseline begins, unless the scene aligns it otherwise.
 *
 * <p>Its scene file says whether it is a marquee, which scrolls when it is too wide, and otherwise stands in the middle
 * of its width. The position of a marquee is where that width begins; its world position is where the text is.
 *
 * <p>Any thread may call it. Setters return at once, and getters wait for the render thread. A changed text is laid
 * out in the background, and shows a frame or two later.
 */
public class FxTextLabel extends FxNodeControl {
    /** How a text ends that does not fit: after a character or a word, and with or without an ellipsis. */
    public static final int ELLIPSIZE_CUT_CHARACTER = 0;

    public static final int ELLIPSIZE_CHARACTER = 1;
    public static final int ELLIPSIZE_CUT_WORD = 2;
    public static final int ELLIPSIZE_WORD = 3;

    /** Which edge of such a text fades out. */
    public static final int FADEOUT_NONE = 0;

    public static final int FADEOUT_LEFT = 1;
    public static final int FADEOUT_RIGHT = 2;
    public static final int FADEOUT_TOP = 3;
    public static final int FADEOUT_BOTTOM = 4;

    /** The Java name of a label's layout message. The library resolves the class when it starts, and never calls it. */
    static final class LayoutChangedParameters {
        private LayoutChangedParameters() {}
    }

    protected FxTextLabel(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /**
     * Shows the text with those of its spans that are classes of android.text.style. An image span takes the place of
     * the characters that it covers. Null clears the label.
     */
    public native void setContent(CharSequence content);

    /**
     * A SpannableString that looks like what the label shows, or null when it has no content. Spans that overlapped
     * come back in pieces, a TextAppearanceSpan as one span for each thing it set, and an image with a length of 0.
     */
    public native CharSequence getContent();

    /**
     * Shows plain text. When the label shows these characters already, it keeps their spans. A line ends in "\n" alone:
     * "\r\n" leaves an empty one behind it.
     */
    public native void setString(String text);

    public native String getString();

    /** One of the ELLIPSIZE constants. A marquee ignores it. */
    public native void setEllipsize(int mode);

    public native int getEllipsizeMode();

    /** The mode is one of the FADEOUT constants. */
    public native void setFadeout(int mode, float strength);

    public native int getFadeoutMode();

    public native float getFadeoutStrength();

    /** In pixels, where no span says otherwise. */
    public native double getBaseFontSize();

    /** Width and height of the text as it was last laid out. */
    public native PointF getLayoutSize();

    /** Does nothing: only the scene file makes a marquee. */
    public native void setEnableMarquee(boolean enable);
}
