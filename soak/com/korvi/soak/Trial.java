package com.korvi.soak;

import com.korvi.brevan.IExporterListener;
import com.korvi.brevan.engine.ExporterWrapper;
import com.korvi.brevan.engine.ScriptWrapper;
import java.io.IOException;
import java.nio.channels.FileChannel;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.StandardOpenOption;
import java.util.List;
import java.util.Random;
import java.util.concurrent.CopyOnWriteArrayList;
import java.util.concurrent.CountDownLatch;
import java.util.concurrent.Semaphore;
import java.util.concurrent.TimeUnit;
import java.util.stream.Stream;

/** One disturbed export. It must end once: with a whole film, or with an error that has a cause and leaves no file. */
final class Trial implements IExporterListener {
    enum Outcome {
        COMPLETE,
        CANCELLED,
        FAILED
    }

    private static final int LONGEST_CALM_MS = 600;
    private static final int LONGEST_PAUSE_MS = 200;
    private static final int LATEST_DAMAGE_FRAME = 60;
    private static final int LENGTH_TOLERANCE_MS = 100;
    private static final int FRAMES_TO_STOP = 1;

    private final ExporterWrapper mExporter = ExporterWrapper.New();
    private final ScriptWrapper mScript;
    private final Path mFilm;
    private final Random mRandom;
    private final List<Outcome> mOutcomes = new CopyOnWriteArrayList<>();
    private final CountDownLatch mStarted = new CountDownLatch(1);
    private final CountDownLatch mEnded = new CountDownLatch(1);
    private final Semaphore mProgress = new Semaphore(0); // a permit for each frame
    private volatile String mError;
    private volatile boolean mCancelled;

    Trial(ScriptWrapper script, Path film, Random random) {
        mScript = script;
        mFilm = film;
        mRandom = random;
    }

    /** Pauses again and again, and cancels every other export, paused or not. */
    Outcome runInterrupting() throws IOException {
        boolean cancels = mRandom.nextBoolean();
        Outcome outcome = run(() -> {
            while (goesOnFor(LONGEST_CALM_MS)) {
                mExporter.pauseExport();
                mProgress.drainPermits();
                cancelPerhaps(cancels);
                goesOnFor(LONGEST_PAUSE_MS);
                require(mProgress.drainPermits() <= FRAMES_TO_STOP, "It went on while it was paused");
                mExporter.resumeExport();
                cancelPerhaps(cancels);
            }
        });
        require(outcome != Outcome.FAILED, "It failed: " + mError);
        return outcome;
    }

    /** Cuts or deletes one of the script's files, or writes one of the others into it. */
    Outcome runDamaging(List<Item> items, List<Item> others) throws IOException {
        Path victim = pick(items).file();
        Outcome outcome = run(() -> {
            mProgress.acquire(mRandom.nextInt(LATEST_DAMAGE_FRAME));
            switch (mRandom.nextInt(3)) {
                case 0 -> cut(victim);
                case 1 -> Files.delete(victim);
                default -> Files.write(victim, Files.readAllBytes(pick(others).file()));
            }
        });
        require(outcome != Outcome.FAILED || mError.equals("Cannot load " + victim), "It failed: " + mError);
        return outcome;
    }

    private Outcome run(Task.Work disturbance) throws IOException {
        Task disturber = new Task("The disturbance", () -> {
            mStarted.await();
            disturbance.run();
        });
        mExporter.setExporterListener(this);
        mExporter.startExport(mScript, false, mFilm.toString());
        require(mStarted.getCount() == 0, "It did not start: " + mError);
        mEnded.countDown();
        disturber.join();
        mExporter.close();

        require(mOutcomes.size() == 1, "It ended with " + mOutcomes);
        Outcome outcome = mOutcomes.get(0);
        require(outcome != Outcome.CANCELLED || mCancelled, "Nobody had cancelled it");
        if (outcome == Outcome.COMPLETE) {
            int missingMs = mScript.getPlaybackTimeMs() - Item.readDurationMs(mFilm);
            require(Math.abs(missingMs) <= LENGTH_TOLERANCE_MS, "The film lacks " + missingMs + " ms");
            Files.delete(mFilm);
        }
        try (Stream<Path> files = Files.list(mFilm.getParent())) {
            require(files.count() == 0, "A file is left after it ended as " + outcome);
        }
        return outcome;
    }

    // Waits for up to that long; false as soon as the export has ended.
    private boolean goesOnFor(int longestMs) throws InterruptedException {
        return !mEnded.await(mRandom.nextInt(longestMs), TimeUnit.MILLISECONDS);
    }

    private void cancelPerhaps(boolean allowed) throws InterruptedException {
        if (allowed && mRandom.nextInt(4) == 0) {
            mCancelled = true;
            mExporter.cancelExport();
            mProgress.drainPermits();
            mEnded.await();
            require(mProgress.drainPermits() <= FRAMES_TO_STOP, "It went on after it was cancelled");
        }
    }

    private void cut(Path file) throws IOException {
        try (FileChannel channel = FileChannel.open(file, StandardOpenOption.WRITE)) {
            channel.truncate(mRandom.nextLong(channel.size()));
        }
    }

    private Item pick(List<Item> items) {
        return items.get(mRandom.nextInt(items.size()));
    }

    private void require(boolean condition, String complaint) {
        if (!condition) {
            throw new AssertionError(complaint + ", in the export of " + mScript.serialize());
        }
    }

    @Override
    public void onExportStarted(String path) {
        mStarted.countDown();
    }

    @Override
    public void onProgressUpdate(float percentage) {
        mProgress.release();
    }

    @Override
    public void onExportComplete() {
        mOutcomes.add(Outcome.COMPLETE);
    }

    @Override
    public void onError(int error, String message) {
        mError = message;
        mOutcomes.add(error == ERROR_CANCELLED ? Outcome.CANCELLED : Outcome.FAILED);
    }
}
