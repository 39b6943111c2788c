package com.korvi.morvik.fx;

import com.korvi.morvik.NativeLibrary;

/** Runs code on the render thread, where no frame comes between its calls and none of them has to wait. */
public final class FxRunAsync {
    static {
        NativeLibrary.load();
    }

    /** Holds up the frames while it runs, and must not wait for a thread that uses the scene layer. */
    @FunctionalInterface
    public interface IFxRunAsync<ReturnT> {
        ReturnT run();
    }

    private FxRunAsync() {}

    /**
     * Queues the callback and returns; inside a listener it runs at once. If it throws, that is logged and the result
     * is null.
     *
     * @throws IllegalArgumentException if the callback is null
     */
    public static native <ReturnT> FxFuture<ReturnT> Execute(IFxRunAsync<ReturnT> callback);
}
