package com.korvi.soak;

import com.korvi.brevan.engine.PlayerWrapper;
import com.korvi.brevan.engine.ScriptWrapper;
import com.korvi.platform.Screen;
import java.time.Duration;
import java.util.Random;
import java.util.concurrent.CountDownLatch;
import java.util.concurrent.TimeUnit;

/** A restless person at a preview: seeks, starts and pauses on a thread of its own. Takes the script over. */
final class Seeker implements AutoCloseable {
    private static final int WIDTH = 320;
    private static final int HEIGHT = 180;
    private static final int LONGEST_REST_MS = 300;
    private static final Duration PATIENCE = Duration.ofMinutes(1);

    /** More than the seeks that are still queued could draw. */
    private static final int FRAMES_OF_PLAYBACK = 5;

    private final Screen mScreen = new Screen(WIDTH, HEIGHT);
    private final PlayerWrapper mPlayer = PlayerWrapper.New();
    private final ScriptWrapper mScript;
    private final Random mRandom;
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
            act();
        }
    }

    private synchronized void act() {
        switch (mRandom.nextInt(4)) {
            case 0 -> mPlayer.startPlayback();
            case 1 -> mPlayer.pausePlayback();
            default -> mPlayer.seekToTimeMs(mRandom.nextInt(mScript.getPlaybackTimeMs()));
        }
    }

    /** While no export runs. The transport's calls return whatever becomes of them, so only the screen can tell. */
    synchronized void requirePlayback() {
        mPlayer.seekToTimeMs(0);
        mPlayer.startPlayback();
        if (!mScreen.awaitFrames(mScreen.getFrameCount() + FRAMES_OF_PLAYBACK, PATIENCE)) {
            throw new AssertionError("The second player does not play");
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
