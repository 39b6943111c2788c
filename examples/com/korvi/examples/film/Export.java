package com.korvi.examples.film;

import com.korvi.brevan.IExporterListener;
import com.korvi.brevan.engine.ExporterWrapper;
import com.korvi.brevan.engine.ScriptWrapper;
import java.nio.file.Path;
import java.time.Duration;
import java.util.concurrent.CountDownLatch;
import java.util.concurrent.TimeUnit;

/** Writes a script to a file behind a progress bar. Ctrl-C cancels it, and the engine then takes its half file away. */
final class Export implements IExporterListener {
    private static final Duration CANCEL_LIMIT = Duration.ofSeconds(30);

    private final ExporterWrapper mExporter;
    private final ProgressBar mBar;
    private final CountDownLatch mEnded = new CountDownLatch(1);
    private volatile boolean mCancelled;
    private String mError;

    private Export(ExporterWrapper exporter, ProgressBar bar) {
        mExporter = exporter;
        mBar = bar;
    }

    static void run(ScriptWrapper script, boolean highQuality, Path output, ProgressBar bar) throws FilmException {
        try (ExporterWrapper exporter = ExporterWrapper.New()) {
            Export export = new Export(exporter, bar);
            Runtime.getRuntime().addShutdownHook(new Thread(export::cancelAndWait));
            exporter.setExporterListener(export);
            exporter.startExport(script, highQuality, output.toAbsolutePath().toString());
            export.end();
            if (export.mError != null) {
                throw new FilmException(export.mError);
            }
        }
    }

    private void cancelAndWait() {
        mCancelled = true;
        cancelUnlessEnded();
        try {
            mEnded.await(CANCEL_LIMIT.toSeconds(), TimeUnit.SECONDS);
        } catch (InterruptedException e) {
            Thread.currentThread().interrupt();
        }
    }

    // Once the export has ended, its exporter is closed.
    private synchronized void cancelUnlessEnded() {
        if (mEnded.getCount() > 0) {
            mExporter.cancelExport();
        }
    }

    private synchronized void end() {
        mBar.finish();
        mEnded.countDown();
    }

    @Override
    public void onExportStarted(String path) {
        if (mCancelled) {
            mExporter.cancelExport(); // the engine forgets a cancel that came before the start
        }
    }

    @Override
    public void onProgressUpdate(float percentage) {
        mBar.show(ProgressBar.READ + (int) percentage * (ProgressBar.FULL - ProgressBar.READ) / ProgressBar.FULL);
    }

    @Override
    public void onExportComplete() {
        mBar.show(ProgressBar.FULL);
    }

    @Override
    public void onError(int error, String message) {
        mError = message;
    }
}
