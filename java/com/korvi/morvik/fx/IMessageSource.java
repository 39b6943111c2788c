package com.korvi.morvik.fx;

/** Sends messages to its listeners, in the order they were bound. Any thread may bind and unbind, also a listener. */
public interface IMessageSource<T> {
    /** Adds the listener last, or moves it there. The source keeps it until it is unbound or the sender is gone. */
    void bind(IMessageListener<? super T> listener);

    /** The listener may still get a message that is being sent. */
    void unbind(IMessageListener<? super T> listener);

    void unbindAll();
}
