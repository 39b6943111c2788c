package com.korvi.examples.film;

/** One line of a terminal that fills up. In a file or a pipe, where nothing can be drawn over, it only grows. */
final class ProgressBar {
    /** Up to here the photos and videos are read, and then the film is written. */
    static final int READ = 10;

    static final int FULL = 100;

    private static final boolean ON_TERMINAL = System.console() != null;

    /** Java cannot ask for them, so scripts/film does. */
    private static final int COLUMNS = ON_TERMINAL ? Integer.getInteger("film.columns", 80) : 80;

    private static final int WIDTH = Math.max(0, Math.min(40, COLUMNS - "[] 100%".length()));

    private int mPercentage = -1;
    private int mFilled;
    private boolean mInLine;

    synchronized void show(int percentage) {
        if (percentage <= mPercentage) {
            return;
        }
        int filled = percentage * WIDTH / FULL;
        String line = ON_TERMINAL
                ? "\r[%s%s] %3d%%".formatted("#".repeat(filled), " ".repeat(WIDTH - filled), percentage)
                : "#".repeat(filled - mFilled);
        System.out.print(line);
        System.out.flush();
        mPercentage = percentage;
        mFilled = filled;
        mInLine |= !line.isEmpty();
    }

    /** Says something between. The bar goes on below it. */
    void say(String line) {
        clear();
        System.err.println(line);
    }

    /** Leaves a terminal as it was before the line. */
    synchronized void clear() {
        if (mInLine) {
            System.out.print(ON_TERMINAL ? "\r" + " ".repeat(WIDTH + "[] 100%".length()) + "\r" : "\n");
            System.out.flush();
        }
        mInLine = false;
        mPercentage = -1;
    }

    /** Ends the line, if one was begun. */
    synchronized void finish() {
        if (mInLine) {
            System.out.println();
        }
        mInLine = false;
    }
}
