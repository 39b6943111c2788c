package com.korvi.examples.film;

import java.awt.event.MouseEvent;
import javax.swing.JSlider;
import javax.swing.SwingUtilities;
import javax.swing.plaf.metal.MetalSliderUI;

/** For a slider in milliseconds: the knob comes to the mouse and follows it, and an arrow key goes a second. */
final class SeekBarUi extends MetalSliderUI {
    @Override
    protected TrackListener createTrackListener(JSlider seekBar) {
        return new TrackListener() {
            @Override
            public void mousePressed(MouseEvent event) {
                if (!SwingUtilities.isLeftMouseButton(event)) {
                    return;
                }
                slider.setValueIsAdjusting(true);
                if (thumbRect.contains(event.getPoint())) {
                    offset = event.getX() - xPositionForValue(slider.getValue()); // the knob doesn't leap
                } else {
                    mouseDragged(event);
                }
            }

            @Override
            public void mouseDragged(MouseEvent event) {
                if (slider.getValueIsAdjusting()) {
                    slider.setValue(valueForXPosition(event.getX() - offset));
                }
            }
        };
    }

    @Override
    public void scrollByUnit(int direction) {
        slider.setValue(slider.getValue() + direction * 1000);
    }
}
