package com.korvi.morvik.fx;

import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertFalse;
import static org.junit.jupiter.api.Assertions.assertNull;
import static org.junit.jupiter.api.Assertions.assertSame;
import static org.junit.jupiter.api.Assertions.assertThrows;
import static org.junit.jupiter.api.Assertions.assertTrue;

import com.korvi.testing.SteppedHost;
import java.lang.ref.WeakReference;
import java.util.List;
import java.util.concurrent.CancellationException;
import java.util.concurrent.CopyOnWriteArrayList;
import java.util.function.BooleanSupplier;
import org.junit.jupiter.api.AfterEach;
import org.junit.jupiter.api.Test;
import org.junit.jupiter.api.Timeout;

/** What all wrappers, message sources and futures have in common. */
@Timeout(60)
class WrapperChecks {
    private final List<String> heard = new CopyOnWriteArrayList<>();

    @AfterEach
    void leavesNoObject() {
        SteppedHost.settle();
        assertEquals(0, Probe.count());
    }

    private static void collectUntil(BooleanSupplier condition) throws InterruptedException {
        while (!condition.getAsBoolean()) {
            System.gc();
            Thread.sleep(1);
        }
    }

    @Test
    void eachWrapperGivesItsHoldBackExactlyOnce() {
        Probe first = Probe.create();
        try (Probe second = first.self()) {
            assertEquals(first, second);
            first.close();
            first.close();
            assertFalse(first.isValid());
            assertTrue(second.isValid());
            assertTrue(assertThrows(NullPointerException.class, first::self).getMessage().startsWith("NativeId is invalid."));
        }
    }

    @Test
    void disposingInvalidatesAllWrappers() {
        Probe first = Probe.create();
        Probe second = first.self();
        first.treeDispose();
        assertThrows(NullPointerException.class, second::self);

        Probe other = Probe.create();
        NativeWeakId.disposeAllNativeWeakId();
        assertFalse(other.isValid());
    }

    @Test
    void aForgottenWrapperIsClosedInTheEnd() throws InterruptedException {
        Probe.create();
        collectUntil(() -> Probe.count() == 0);
    }

    @Test
    void theIdOfAnotherKindOfObjectIsInvalid() throws ReflectiveOperationException {
        try (NativeId stranger = Probe.createStranger()) {
            var field = NativeId.class.getDeclaredField("mNativeWeakId");
            field.setAccessible(true);
            NativeWeakId id = (NativeWeakId) field.get(stranger);
            assertThrows(NullPointerException.class, new Probe(id.mIdValue, id.mIdCode, true)::self);
        }
    }

    @Test
    void aSourceLivesExactlyAsLongAsItIsListenedToAndHasASender() throws InterruptedException {
        WeakReference<Object> source;
        try (Probe probe = Probe.create()) {
            WeakReference<Object> unheard = new WeakReference<>(probe.source());
            collectUntil(() -> unheard.get() == null);
            probe.send("to nobody");
            SteppedHost.settle();

            probe.source().bind(heard::add);
            source = new WeakReference<>(probe.source());
            System.gc();
            assertSame(source.get(), probe.source());
            probe.send("hello");
            SteppedHost.settle();
        }
        assertEquals(List.of("hello"), heard);
        collectUntil(() -> source.get() == null);
    }

    @Test
    void aListenerMayThrowOrDestroyTheSender() {
        Probe probe = Probe.create();
        probe.source().bind(message -> {
            throw new IllegalStateException("on purpose");
        });
        probe.source().bind(message -> probe.close());
        probe.source().bind(heard::add);

        probe.send("last words");
        SteppedHost.settle();

        assertEquals(List.of("last words"), heard);
    }

    @Test
    void nativeCodeHearsAJavaSourceUntilItsListenerIsClosed() {
        try (Probe probe = Probe.create()) {
            probe.source().bind(heard::add);
            MessageSource<String> javaSource = new MessageSource<>();
            try (MessageListenerNative echo = probe.createEcho()) {
                javaSource.bind(echo);
                javaSource.raiseMessage("open");
            }
            javaSource.raiseMessage("closed");
            SteppedHost.settle();
        }
        assertEquals(List.of("open"), heard);
    }

    @Test
    void callbacksRunInOrderOnTheRenderThreadAndAtOnceWhenNested() {
        FxRunAsync.Execute(() -> heard.add("first"));
        FxFuture<Thread> thread = FxRunAsync.Execute(() -> {
            heard.add("nested is done: " + FxRunAsync.Execute(() -> 1).isDone());
            return Thread.currentThread();
        });

        assertTrue(thread.join() != Thread.currentThread() && thread.join().isDaemon());
        assertEquals(List.of("first", "nested is done: true"), heard);
    }

    @Test
    void aFutureIsAnsweredWhateverBecomesOfItsCallback() {
        assertThrows(IllegalArgumentException.class, () -> FxRunAsync.Execute(null));
        assertNull(FxRunAsync.Execute(() -> {
                    throw new IllegalStateException("on purpose");
                })
                .join());

        FxFuture<Boolean> gate = new FxFuture<>();
        FxRunAsync.Execute(() -> {
            gate.join();
            NativeWeakId.disposeAllNativeWeakId();
            return null;
        });
        FxFuture<Integer> dropped = FxRunAsync.Execute(() -> 1);
        gate.set(true);
        assertThrows(CancellationException.class, dropped::join);
    }

    @Test
    void tellsTheVersion() {
        assertEquals(List.of(1, 2213, 1), List.of(FxBase.getMajorVersion(), FxBase.getMinorVersion(), FxBase.getBuildVersion()));
    }
}
