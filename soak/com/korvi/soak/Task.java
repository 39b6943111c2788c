package com.korvi.soak;

import java.util.concurrent.ExecutionException;
import java.util.concurrent.FutureTask;

/** Work on a thread that does not keep the JVM alive. */
final class Task {
    interface Work {
        void run() throws Exception;
    }

    private final String mName;
    private final FutureTask<Void> mFuture;

    Task(String name, Work work) {
        mName = name;
        mFuture = new FutureTask<>(() -> {
            work.run();
            return null;
        });
        Thread thread = new Thread(mFuture, name);
        thread.setDaemon(true);
        thread.start();
    }

    void join() {
        try {
            mFuture.get();
        } catch (ExecutionException | InterruptedException e) {
            throw new AssertionError(mName + " failed", e);
        }
    }
}
