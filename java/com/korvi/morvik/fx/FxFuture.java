package com.korvi.morvik.fx;

import java.util.concurrent.CompletableFuture;

/**
 * A result that the render thread delivers. It is cancelled if the work is dropped, as when the host stops. Never wait
 * for one on the render thread, that is, inside a listener.
 */
public class FxFuture<T> extends CompletableFuture<T> {
    public FxFuture() {}

    /** Delivers the result, which may be null. Only the first call counts. */
    public void set(T value) {
        complete(value);
    }
}
