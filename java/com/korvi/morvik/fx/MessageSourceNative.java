package com.korvi.morvik.fx;

import com.korvi.morvik.NativeLibrary;
import java.util.Set;
import java.util.concurrent.ConcurrentHashMap;

/** The Java end of a native source. The library makes it and raises its messages. */
final class MessageSourceNative<T> extends MessageSource<T> {
    static {
        NativeLibrary.load();
    }

    /** The native end holds this one weakly. Were it collected, listeners would silently miss their messages. */
    private static final Set<MessageSourceNative<?>> LISTENED_TO = ConcurrentHashMap.newKeySet();

    /** Not 0 while the native end exists. */
    private volatile int nativeHandle;

    @Override
    void onListenersChanged(boolean hasListeners) {
        if (hasListeners && nativeHandle != 0) {
            LISTENED_TO.add(this);
        } else {
            LISTENED_TO.remove(this);
        }
    }

    /** The native end calls this as it goes. */
    private void onNativeEndGone() {
        deleteNative();
        unbindAll();
    }

    private native void deleteNative();
}
