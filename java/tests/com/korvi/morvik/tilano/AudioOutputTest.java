package com.korvi.morvik.tilano;

import static java.util.concurrent.TimeUnit.SECONDS;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertTrue;

import java.lang.reflect.Proxy;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import java.util.concurrent.BlockingQueue;
import java.util.concurrent.CountDownLatch;
import java.util.concurrent.LinkedBlockingQueue;
import java.util.concurrent.atomic.AtomicLong;
import javax.sound.sampled.SourceDataLine;
import org.junit.jupiter.api.Test;

class AudioOutputTest {
    private final BlockingQueue<Short> mHeard = new LinkedBlockingQueue<>();
    private final CountDownLatch mClosed = new CountDownLatch(1);

    @Test
    void withoutSoundTheClockRunsOnlyWhileThereIsSomethingToPlay() {
        AtomicLong nanos = new AtomicLong();
        AudioOutput output = new ClockedOutput(10, 2, nanos::get);
        output.write(new float[60]);
        nanos.addAndGet(SECONDS.toNanos(1));
        assertEquals(0, output.position(), "not yet playing");

        output.play();
        nanos.addAndGet(SECONDS.toNanos(1));
        output.pause();
        nanos.addAndGet(SECONDS.toNanos(1));
        assertEquals(1, output.position(), "paused");

        output.play();
        nanos.addAndGet(SECONDS.toNanos(10));
        output.write(new float[60]);
        assertEquals(3, output.position(), "it was starved, and does not make up for that");
    }

    @Test
    void aLineGetsEveryValueAtTheVolumeOfTheMomentItIsPlayed() throws InterruptedException {
        AudioOutput output = new LineOutput(slowLine());
        output.write(new float[] {1, -0.5f, 4});
        output.setVolume(0.5f);
        output.play();

        for (int expected : new int[] {16383, -8191, Short.MAX_VALUE}) {
            assertEquals((short) expected, mHeard.poll(10, SECONDS));
        }
        output.close();
        assertTrue(mClosed.await(10, SECONDS));
    }

    /** Takes one value at each write, as a line does that is stopped in the middle. */
    private SourceDataLine slowLine() {
        Class<?>[] interfaces = {SourceDataLine.class};
        return (SourceDataLine) Proxy.newProxyInstance(null, interfaces, (line, method, arguments) -> {
            if (method.getName().equals("write")) {
                ByteBuffer bytes = ByteBuffer.wrap((byte[]) arguments[0]).order(ByteOrder.LITTLE_ENDIAN);
                mHeard.add(bytes.getShort((int) arguments[1]));
                return Short.BYTES;
            }
            if (method.getName().equals("close")) {
                mClosed.countDown();
            }
            return null;
        });
    }
}
