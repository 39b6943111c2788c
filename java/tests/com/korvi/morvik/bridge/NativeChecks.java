package com.korvi.morvik.bridge;

import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertNull;
import static org.junit.jupiter.api.Assertions.assertThrows;
import static org.junit.jupiter.api.Assertions.assertTrue;

import com.korvi.morvik.NativeLibrary;
import org.junit.jupiter.api.Test;

/** The Java half of tilano/src/jni/tests/NativeCallTest.cpp, which defines these natives. */
final class NativeChecks {
    static {
        NativeLibrary.load();
    }

    /** The peer of a counted native object. */
    static final class Recorder {
        final int handle;

        Recorder(int handle) {
            this.handle = handle;
            addReference(handle);
        }

        native void record(int playbackMode, int easing, String text);

        native String recorded();

        native Recorder self();
    }

    static native Recorder create();

    static native int liveRecorders();

    static native int addReference(int handle);

    static native int removeReference(int handle);

    static native void throwAround(Recorder recorder);

    /** Called by throwAround. */
    static String catchInner(Recorder recorder) {
        return assertThrows(IllegalArgumentException.class, () -> recorder.record(9, 0, "")).getMessage();
    }

    @Test
    void aBadNumberThrowsAfterTheNativeHasGoneOn() {
        record Row(int mode, int easing, String message, String recorded) {}
        Recorder recorder = create();
        recorder.record(3, 40, "highest");
        assertEquals("3 40 highest", recorder.recorded());
        for (Row row : new Row[] {
                 new Row(4, 1, "Unknown playback mode", "-1 1 text"),
                 new Row(-1, 41, "Unknown interpolation function type", "-1 0 text"),
                 new Row(-2, -1, "Unknown playback mode", "-1 0 text")}) {
            var thrown = assertThrows(IllegalArgumentException.class, () -> recorder.record(row.mode, row.easing, "text"));
            assertEquals(row.message, thrown.getMessage());
            assertEquals(row.recorded, recorder.recorded());
        }
        removeReference(recorder.handle);
    }

    @Test
    void nestedNativesEachThrowTheirOwn() {
        Recorder recorder = create();
        var thrown = assertThrows(IllegalStateException.class, () -> throwAround(recorder));
        assertEquals("outer, after Unknown playback mode", thrown.getMessage());
        removeReference(recorder.handle);
    }

    @Test
    void anObjectLivesAsLongAsItsPeersAndItsHandleNeverComesBack() {
        Recorder first = create();
        assertEquals(first.handle, first.self().handle);
        assertEquals(1, removeReference(first.handle));
        assertEquals(1, liveRecorders());
        assertEquals(0, removeReference(first.handle));
        assertEquals(0, liveRecorders());

        Recorder second = create();
        assertTrue(second.handle > first.handle);
        assertEquals(0, addReference(first.handle));
        assertEquals(0, removeReference(first.handle));
        var thrown = assertThrows(NullPointerException.class, first::recorded);
        assertTrue(thrown.getMessage().startsWith("NativeId is invalid."), thrown.getMessage());
        assertNull(second.recorded());
        removeReference(second.handle);
    }
}
