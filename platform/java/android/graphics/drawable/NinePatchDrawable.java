package android.graphics.drawable;

import android.graphics.Canvas;
import android.graphics.NinePatch;

/** A nine-patch, stretched over the bounds. Without a nine-patch it draws nothing. */
public class NinePatchDrawable extends Drawable {
    private final NinePatch mNinePatch; // native code reads it by this name

    public NinePatchDrawable(NinePatch ninePatch) {
        mNinePatch = ninePatch;
    }

    @Override
    public void draw(Canvas canvas) {
        if (mNinePatch != null) {
            mNinePatch.draw(canvas, getBounds());
        }
    }

    @Override
    public int getIntrinsicWidth() {
        return mNinePatch == null ? -1 : mNinePatch.getBitmap().getWidth();
    }

    @Override
    public int getIntrinsicHeight() {
        return mNinePatch == null ? -1 : mNinePatch.getBitmap().getHeight();
    }
}
