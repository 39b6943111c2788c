package com.korvi.morvik.fx;

import com.korvi.morvik.NativeLibrary;

/** The wrapper of a class that exists only in the tests of the wrappers (tilanofx/src/jni/tests/WrapperTest.cpp). */
final class Probe extends FxBase {
    static {
        NativeLibrary.load();
    }

    Probe(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** A new object that only Java holds. */
    static native Probe create();

    /** How many objects there are. */
    static native int count();

    /** A live object that is no FxBase. */
    static native NativeId createStranger();

    /** A listener that has native code raise its messages, which are strings, on the source of a probe. */
    native MessageListenerNative createEcho();

    native Probe self();

    native IMessageSource<String> source();

    /** Has the render thread raise a message, without holding the object. */
    native void send(String message);

    static final class Stranger extends NativeId {
        Stranger(int index, int code, boolean strong) {
            super(index, code, strong);
        }
    }
}
