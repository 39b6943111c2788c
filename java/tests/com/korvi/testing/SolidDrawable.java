package com.korvi.testing;

import android.graphics.Canvas;
import android.graphics.drawable.Drawable;

/** A drawable without a bitmap. It throws when it is drawn with other bounds than its own size, or has colour 0. */
public final class SolidDrawable extends Drawable {
    private final int width;
    private final int height;
    private final int color;

    public SolidDrawable(int width, int height, int color) {
        this.width = width;
        this.height = height;
        this.color = color;
    }

    @Override
    public void draw(Canvas canvas) {
        if (color == 0 || getBounds().right != width || getBounds().bottom != height) {
            throw new IllegalStateException("cannot draw");
        }
        canvas.drawColor(color);
    }

    @Override
    public int getIntrinsicWidth() {
        return width;
    }

    @Override
    public int getIntrinsicHeight() {
        return height;
    }
}
