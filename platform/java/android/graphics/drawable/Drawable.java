package android.graphics.drawable;

import android.graphics.Canvas;
import android.graphics.Rect;

/** Something that can draw itself into a rectangle. */
public abstract class Drawable {
    private final Rect mBounds = new Rect();

    /** Draws the whole picture at the bounds. */
    public abstract void draw(Canvas canvas);

    /** Empty until they are set. */
    public final Rect getBounds() {
        return mBounds;
    }

    public void setBounds(int left, int top, int right, int bottom) {
        mBounds.set(left, top, right, bottom);
    }

    /** -1 when it has no width of its own. */
    public int getIntrinsicWidth() {
        return -1;
    }

    /** -1 when it has no height of its own. */
    public int getIntrinsicHeight() {
        return -1;
    }
}
