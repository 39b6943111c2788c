package com.korvi.examples.film;

/** One line of a terminal that fills up. In a file or a pipe, where nothing can be drawn over, it only grows. */
final class ProgressBar {
    static final int FULL = 100;

    private static final int WIDTH = 40;

    private final boolean mOnTerminal = System.console() != null;
    private int mPercentage = -1;
    private int mFilled;

    synchronized void show(int percentage) {
        if (percentage <= mPercentage) {
            return;
        }
        int filled = percentage * WIDTH / FULL;
        if (mOnTerminal) {
            System.out.printf("\r[%s%s] %3d%%", "#".repeat(filled), " ".repeat(WIDTH - filled), percentage);
        } else {
            System.out.print("#".repeat(filled - mFilled));
        }
        System.out.flush();
        mPercentage = percentage;
        mFilled = filled;
    }

    /** Ends the line, if one was begun. */
    synchronized void finish() {
        if (mPercentage >= 0) {
            System.out.println();
        }
    }
}
