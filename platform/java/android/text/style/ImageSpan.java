package android.text.style;

import android.graphics.Bitmap;
import android.graphics.drawable.BitmapDrawable;
import android.graphics.drawable.Drawable;

/** Shows a picture in place of the text. */
public class ImageSpan extends DynamicDrawableSpan {
    private final Drawable mDrawable;

    public ImageSpan(Bitmap bitmap) {
        this(bitmap, ALIGN_BOTTOM);
    }

    public ImageSpan(Bitmap bitmap, int verticalAlignment) {
        this(new BitmapDrawable(bitmap), verticalAlignment);
    }

    public ImageSpan(Drawable drawable, int verticalAlignment) {
        super(verticalAlignment);
        mDrawable = drawable;
    }

    @Override
    public Drawable getDrawable() {
        return mDrawable;
    }
}
