package com.korvi.soak;

import java.time.Duration;
import java.util.concurrent.ExecutionException;
import java.util.concurrent.FutureTask;
import java.util.concurrent.TimeUnit;
import java.util.concurrent.TimeoutException;

/** Work on a thread that does not keep the JVM alive, so that a hang is reported. */
final class Task {
    interface Work {
        void run() throws Exception;
    }

    static final Duration PATIENCE = Duration.ofMinutes(3);

    private final FutureTask<Void> mFuture;
    private final Thread mThread;

    Task(String name, Work work) {
        mFuture = new FutureTask<>(() -> {
            work.run();
            return null;
        });
        mThread = new Thread(mFuture, name);
        mThread.setDaemon(true);
        mThread.start();
    }

    /** A hang ends the process, because closing anything would hang too. */
    void join() {
        try {
            mFuture.get(PATIENCE.toSeconds(), TimeUnit.SECONDS);
        } catch (TimeoutException e) {
            AssertionError hang = new AssertionError(mThread.getName() + " hangs");
            hang.setStackTrace(mThread.getStackTrace());
            hang.printStackTrace();
            Runtime.getRuntime().halt(1);
        } catch (ExecutionException | InterruptedException e) {
            throw new AssertionError(mThread.getName() + " failed", e);
        }
    }
}
