package android.graphics;

import java.util.Objects;

/** Draws over what a bitmap holds. */
public class Canvas {
    private final Bitmap mTarget;

    public Canvas(Bitmap target) {
        mTarget = Objects.requireNonNull(target);
    }

    /** Covers the whole bitmap with a colour, 0xAARRGGBB. */
    public void drawColor(int color) {
        Bitmap layer = Bitmap.createBitmap(mTarget.getWidth(), mTarget.getHeight(), Bitmap.Config.ARGB_8888);
        layer.eraseColor(color);
        mTarget.blend(layer, 0, 0);
        layer.recycle();
    }

    /** Stretches a part of a bitmap, or all of it for null, over the destination. */
    public void drawBitmap(Bitmap bitmap, Rect part, Rect destination) {
        Rect source = part != null ? part : new Rect(0, 0, bitmap.getWidth(), bitmap.getHeight());
        if (source.isEmpty() || destination.isEmpty()) {
            return;
        }
        Bitmap cut = Bitmap.createBitmap(source.width(), source.height(), Bitmap.Config.ARGB_8888);
        cut.blend(bitmap, -source.left, -source.top);
        Bitmap stretched = Bitmap.createScaledBitmap(cut, destination.width(), destination.height(), true);
        mTarget.blend(stretched, destination.left, destination.top);
        cut.recycle();
        stretched.recycle();
    }
}
