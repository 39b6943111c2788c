package com.korvi.soak;

import java.time.Duration;
import java.util.concurrent.Semaphore;
import java.util.concurrent.TimeUnit;

/** Ends the process, and tells where its threads stand, when it is not fed in time. Closing anything might hang too. */
final class Watchdog {
    private static final Duration PATIENCE = Duration.ofMinutes(3);

    private final Semaphore mFood = new Semaphore(0);

    Watchdog() {
        new Task("The watchdog", this::watch);
    }

    void feed() {
        mFood.release();
    }

    private void watch() throws InterruptedException {
        while (mFood.tryAcquire(PATIENCE.toSeconds(), TimeUnit.SECONDS)) {}

        Thread.getAllStackTraces().forEach((thread, stack) -> {
            Throwable place = new Throwable("Something hangs. Here is " + thread.getName());
            place.setStackTrace(stack);
            place.printStackTrace();
        });
        Runtime.getRuntime().halt(1);
    }
}
