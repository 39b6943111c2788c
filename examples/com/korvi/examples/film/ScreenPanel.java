package com.korvi.examples.film;

import android.graphics.Bitmap;
import com.korvi.platform.Screen;
import java.awt.Dimension;
import java.awt.Graphics;
import java.awt.Graphics2D;
import java.awt.RenderingHints;
import java.awt.image.BufferedImage;
import java.awt.image.DataBufferInt;
import javax.swing.JComponent;

/** Shows the newest picture of a screen of that size. */
final class ScreenPanel extends JComponent {
    private final Screen mScreen;
    private final BufferedImage mImage;

    ScreenPanel(Screen screen, int width, int height) {
        mScreen = screen;
        mImage = new BufferedImage(width, height, BufferedImage.TYPE_INT_RGB);
        setPreferredSize(new Dimension(width, height));
        setOpaque(true);
        screen.setListener(this::repaint);
    }

    @Override
    protected void paintComponent(Graphics graphics) {
        Screen.Picture picture = mScreen.getNewest();
        if (picture != null) {
            Bitmap bitmap = picture.bitmap();
            int[] pixels = ((DataBufferInt) mImage.getRaster().getDataBuffer()).getData();
            bitmap.getPixels(pixels, 0, mImage.getWidth(), 0, 0, mImage.getWidth(), mImage.getHeight());
            bitmap.recycle();
        }
        ((Graphics2D) graphics)
                .setRenderingHint(RenderingHints.KEY_INTERPOLATION, RenderingHints.VALUE_INTERPOLATION_BILINEAR);
        graphics.drawImage(mImage, 0, 0, getWidth(), getHeight(), null);
    }
}
