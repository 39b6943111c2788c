package com.korvi.morvik.fx;

import com.korvi.morvik.NativeLibrary;

/**
 * Writes the library's statistics to a log, a line a frame, and sums such logs up. The process has one log and one
 * summary. Any thread; nothing here waits for the render thread.
 */
public final class FxPerfLog {
    static {
        NativeLibrary.load();
    }

    private FxPerfLog() {}

    public static native boolean perfReportsEnabled();

    /** Writes the totals of all statistics; false while reports are not enabled. */
    public static native boolean writePerfReport(String path);

    /** How many passes the render thread has begun. */
    public static native int getFrame();

    /** Only a log whose name ends in ".txt" can be summed up later. */
    public static native boolean setLoggingFile(String path);

    public static native String getLoggingFile();

    /** True when the log is open. */
    public static native boolean startLogging();

    public static native void startLoggingAtTime(int milliseconds);

    public static native void startLoggingAtFrame(int frame);

    public static native void stopLogging();

    public static native void stopLoggingAtTime(int milliseconds);

    public static native void stopLoggingAtFrame(int frame);

    /** Always false: no log is kept in memory. */
    public static native boolean dumpLog(String path);

    /** Begins a summary: choose frames and columns next, then {@link #process}, then ask for the results. */
    public static native boolean openFileForSummary(String path);

    /** Like all ranges here, this includes both ends. */
    public static native void includeOnlyFrames(int first, int last);

    /** In seconds. */
    public static native void includeOnlyTime(double start, double end);

    /** Leaves out the frames whose value in that column lies outside the range. */
    public static native void includeFramesWithBoundaries(String column, double low, double high);

    public static native void addColumnToProcess(String column);

    public static native void processAllColumns();

    /** Adds the log's frames to what earlier calls have gathered. */
    public static native void process();

    /** -1 for a column that the log does not have. */
    public static native double getAverage(String column);

    /** -1 for a column that the log does not have. */
    public static native double getStandardDeviation(String column);

    public static native boolean writeSummaryFile(String path);
}
