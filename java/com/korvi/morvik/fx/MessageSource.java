package com.korvi.morvik.fx;

import android.util.Log;
import java.io.PrintWriter;
import java.io.StringWriter;
import java.util.ArrayList;
import java.util.List;
import java.util.Objects;

/** A source whose owner raises the messages. No lock is held while a listener runs. */
public class MessageSource<T> implements IMessageSource<T> {
    private static final String TAG = "MessageSource";

    private final List<IMessageListener<? super T>> mListeners = new ArrayList<>();

    public MessageSource() {}

    @Override
    public void bind(IMessageListener<? super T> listener) {
        Objects.requireNonNull(listener);
        change(() -> {
            mListeners.remove(listener);
            mListeners.add(listener);
        });
    }

    @Override
    public void unbind(IMessageListener<? super T> listener) {
        change(() -> mListeners.remove(listener));
    }

    @Override
    public void unbindAll() {
        change(mListeners::clear);
    }

    /** Calls every listener on this thread. One that throws does not keep the message from the others. */
    public void raiseMessage(T message) {
        List<IMessageListener<? super T>> listeners;
        synchronized (mListeners) {
            listeners = List.copyOf(mListeners);
        }
        for (IMessageListener<? super T> listener : listeners) {
            try {
                listener.onMessageReceived(message);
            } catch (Throwable thrown) {
                StringWriter stackTrace = new StringWriter();
                thrown.printStackTrace(new PrintWriter(stackTrace));
                Log.e(TAG, "A listener threw " + stackTrace);
            }
        }
    }

    /** Called after every change, before the next can begin. */
    void onListenersChanged(boolean hasListeners) {}

    private void change(Runnable change) {
        synchronized (mListeners) {
            change.run();
            onListenersChanged(!mListeners.isEmpty());
        }
    }
}
