package android.graphics.drawable;

import android.graphics.Bitmap;
import android.graphics.Canvas;

/** A bitmap, stretched over the bounds. Without a bitmap it draws nothing. */
public class BitmapDrawable extends Drawable {
    private final Bitmap mBitmap;

    public BitmapDrawable(Bitmap bitmap) {
        mBitmap = bitmap;
    }

    public final Bitmap getBitmap() {
        return mBitmap;
    }

    @Override
    public void draw(Canvas canvas) {
        if (mBitmap != null) {
            canvas.drawBitmap(mBitmap, null, getBounds());
        }
    }

    @Override
    public int getIntrinsicWidth() {
        return mBitmap == null ? -1 : mBitmap.getWidth();
    }

    @Override
    public int getIntrinsicHeight() {
        return mBitmap == null ? -1 : mBitmap.getHeight();
    }
}
