package com.korvi.morvik.fx;

import com.korvi.morvik.NativeLibrary;

/** Hands the messages of a Java source to native code, on the thread that raises them. The library makes it. */
public final class MessageListenerNative implements IMessageListener<Object>, AutoCloseable {
    static {
        NativeLibrary.load();
    }

    /** Names the native handler; 0 once closed. */
    private volatile int nativeHandle;

    private MessageListenerNative() {}

    @Override
    public native void onMessageReceived(Object message);

    /** Destroys the native handler; later messages are ignored. */
    @Override
    public void close() {
        deleteNative();
    }

    private native void deleteNative();
}
