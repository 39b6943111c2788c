package com.korvi.morvik.fx;

/** Hears the messages of an {@link IMessageSource}. */
@FunctionalInterface
public interface IMessageListener<T> {
    /**
     * The library's sources call this on the render thread. It may call the scene layer, even to destroy the sender,
     * but must not wait for another thread that does. What it throws is logged and goes no further.
     */
    void onMessageReceived(T message);
}
