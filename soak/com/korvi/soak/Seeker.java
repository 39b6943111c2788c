package com.korvi.soak;

import com.korvi.brevan.engine.PlayerWrapper;
import com.korvi.brevan.engine.ScriptWrapper;
import com.korvi.platform.Screen;
import java.util.Random;
import java.util.concurrent.CountDownLatch;
import java.util.concurrent.Semaphore;
import java.util.concurrent.TimeUnit;

/** A restless person at a preview: seeks, starts and pauses on a thread of its own. Takes the script over. */
final class Seeker implements AutoCloseable {
    private static final int WIDTH = 320;
    private static final int HEIGHT = 180;
    private static final int LONGEST_REST_MS = 300;

    private final Screen mScreen = new Screen(WIDTH, HEIGHT);
    private final PlayerWrapper mPlayer = PlayerWrapper.New();
    private final ScriptWrapper mScript;
    private final Random mRandom;
    private final Semaphore mActions = new Semaphore(0);
    private final CountDownLatch mClosed = new CountDownLatch(1);
    private final Task mTask;

    Seeker(ScriptWrapper script, long seed) {
        mScript = script;
        mRandom = new Random(seed);
        mPlayer.setSurface(mScreen.getSurface(), PlayerWrapper.FORMAT_RGB888, WIDTH, HEIGHT);
        mPlayer.setScript(script);
        mTask = new Task("The second player", this::run);
    }

    private void run() throws InterruptedException {
        while (!mClosed.await(mRandom.nextInt(LONGEST_REST_MS), TimeUnit.MILLISECONDS)) {
            switch (mRandom.nextInt(4)) {
                case 0 -> mPlayer.startPlayback();
                case 1 -> mPlayer.pausePlayback();
                default -> mPlayer.seekToTimeMs(mRandom.nextInt(mScript.getPlaybackTimeMs()));
            }
            mActions.release();
        }
    }

    void requireProgress() throws InterruptedException {
        mActions.drainPermits();
        if (!mActions.tryAcquire(Task.PATIENCE.toSeconds(), TimeUnit.SECONDS)) {
            throw new AssertionError("The second player hangs");
        }
    }

    @Override
    public void close() {
        mClosed.countDown();
        mTask.join();
        mPlayer.close();
        mScript.close();
        mScreen.close();
    }
}
