package com.korvi.examples.film;

import java.awt.Point;
import javax.swing.plaf.metal.MetalSliderUI;

/** A click on the track puts the knob there. Swing would move it by one millisecond. */
final class SeekBarUi extends MetalSliderUI {
    @Override
    protected void scrollDueToClickInTrack(int direction) {
        Point mouse = slider.getMousePosition();
        if (mouse != null) {
            slider.setValue(valueForXPosition(mouse.x));
        }
    }
}
