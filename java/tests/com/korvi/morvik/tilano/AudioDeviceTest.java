package com.korvi.morvik.tilano;

import static java.util.concurrent.TimeUnit.SECONDS;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertTrue;

import java.lang.reflect.Proxy;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import java.util.ArrayList;
import java.util.List;
import java.util.Objects;
import java.util.concurrent.BlockingQueue;
import java.util.concurrent.CountDownLatch;
import java.util.concurrent.LinkedBlockingQueue;
import java.util.concurrent.Semaphore;
import java.util.concurrent.atomic.AtomicLong;
import java.util.function.DoubleUnaryOperator;
import java.util.function.Function;
import javax.sound.sampled.AudioFormat;
import javax.sound.sampled.SourceDataLine;
import org.junit.jupiter.api.Test;

class AudioDeviceTest {
    private static final AudioFormat FORMAT = new AudioFormat(1000, Short.SIZE, 1, true, false);

    private final BlockingQueue<Short> mHeard = new LinkedBlockingQueue<>();
    private final CountDownLatch mClosed = new CountDownLatch(1);
    private final Semaphore mHeldWrites = new Semaphore(0);
    private final Semaphore mStops = new Semaphore(0);
    private final AtomicLong mNanos = new AtomicLong();
    private volatile double mLinePosition;
    private volatile boolean mIsLineLost;
    private volatile boolean mIsLineFull;

    @Test
    void withoutSoundTheClockRunsOnlyWhileThereIsSomethingToPlay() {
        PlaybackClock clock = new PlaybackClock(10, 2, mNanos::get);
        clock.write(new float[60]);
        mNanos.addAndGet(SECONDS.toNanos(1));
        assertEquals(0, clock.position(), "not yet playing");

        clock.play();
        mNanos.addAndGet(SECONDS.toNanos(1));
        clock.pause();
        mNanos.addAndGet(SECONDS.toNanos(1));
        assertEquals(1, clock.position(), "paused");

        clock.play();
        mNanos.addAndGet(SECONDS.toNanos(10));
        clock.write(new float[60]);
        assertEquals(3, clock.position(), "it was starved, and does not make up for that");
    }

    @Test
    void nobodyWaitsForALineThatIsSlowToOpen() throws InterruptedException {
        CountDownLatch found = new CountDownLatch(1);
        AudioDevice device = new AudioDevice(FORMAT, format -> awaitLine(found), mNanos::get);
        device.write(new float[100]);
        device.play();
        mNanos.set(SECONDS.toNanos(1));
        assertEquals(0, device.getCurrentPosition());

        found.countDown();
        awaitHeard(100);
        device.release();
    }

    @Test
    void devicesTakeTheirLinesInTurnAndNoneOnceTheyAreReleased() throws InterruptedException {
        CountDownLatch found = new CountDownLatch(1);
        Semaphore searches = new Semaphore(0);
        Function<AudioFormat, SourceDataLine> findLine = format -> {
            searches.release();
            return awaitLine(found);
        };
        AudioDevice slow = new AudioDevice(FORMAT, findLine, mNanos::get);
        assertTrue(searches.tryAcquire(10, SECONDS));
        for (int jump = 0; jump < 10; jump++) {
            new AudioDevice(FORMAT, findLine, mNanos::get).release();
        }
        AudioDevice last = new AudioDevice(FORMAT, findLine, mNanos::get);
        last.write(new float[100]);
        last.play();

        found.countDown();
        awaitHeard(100);
        assertEquals(1, searches.availablePermits(), "the last one's");
        slow.release();
        last.release();
    }

    @Test
    void aLineGetsEveryValueAtTheVolumeOfTheMomentItIsPlayed() throws InterruptedException {
        AudioDevice device = new AudioDevice(FORMAT, format -> line(), mNanos::get);
        device.write(new float[] {1, -0.5f, 4});
        device.setVolume(0.5f);
        device.play();

        for (int expected : new int[] {16383, -8191, Short.MAX_VALUE}) {
            assertEquals((short) expected, mHeard.poll(10, SECONDS));
        }
        device.release();
        assertTrue(mClosed.await(10, SECONDS));
    }

    @Test
    void thePositionTellsWhatIsHeardThoughTheLineTellsWhatItHasTaken() throws InterruptedException {
        record Case(String what, double heardSince, double exactFrom, DoubleUnaryOperator linePosition) {}
        for (Case line : List.of(
                new Case("it takes its whole buffer at once", 0, 0, time -> Math.max(0.12, time)),
                new Case("it takes pieces", 0, 0, time -> Math.floor(time * 20) / 20),
                new Case("it is slow to start", 0.3, 2.5, time -> Math.max(0, time - 0.3)))) {
            mNanos.set(0);
            mLinePosition = 0;
            AudioDevice device = new AudioDevice(FORMAT, format -> line(), mNanos::get);
            device.write(new float[5000]);
            device.play();
            awaitHeard(5000);
            for (double time = 0; time < 4; time += 0.01) {
                mNanos.set((long) (time * SECONDS.toNanos(1)));
                mLinePosition = line.linePosition.applyAsDouble(time);
                double position = device.getCurrentPosition();
                if (time >= line.exactFrom) {
                    assertEquals(time - line.heardSince, position, 0.05, line.what + ", at " + time);
                }
            }
            device.release();
        }
    }

    @Test
    void whatIsSkippedCountsAsPlayedAndTheRestFollowsWithoutAClick() throws InterruptedException {
        for (int skipped : new int[] {50, 220}) {
            AudioDevice device = new AudioDevice(FORMAT, format -> line(), mNanos::get);
            device.skip(skipped / 1000f);
            for (int block = 0; block < 4; block++) {
                float[] values = new float[100];
                for (int i = 0; i < values.length; i++) {
                    values[i] = (100 * block + i) / 1000f;
                }
                device.write(values);
            }
            device.play();
            assertEquals(skipped / 1000.0, device.getCurrentPosition(), 1e-6);

            List<Short> heard = awaitHeard(400 - skipped);
            for (int i = 1; i < heard.size(); i++) {
                assertEquals(heard.get(i - 1), heard.get(i), Short.MAX_VALUE / 100, "at " + i);
            }
            assertEquals(0.399 * Short.MAX_VALUE, heard.get(heard.size() - 1), 1);
            device.release();
        }
    }

    @Test
    void aLostLineIsOpenedAnewAndGoesOnWhereItWas() throws InterruptedException {
        AudioDevice device = new AudioDevice(FORMAT, format -> line(), mNanos::get);
        device.play();
        device.write(new float[2000]);
        awaitHeard(2000);
        mIsLineLost = true;
        device.write(new float[2000]);
        awaitHeard(2000);

        mNanos.set(SECONDS.toNanos(3));
        mLinePosition = 1;
        assertEquals(3, device.getCurrentPosition(), 1e-6);
        device.release();
    }

    @Test
    void aLineThatTakesNothingBetweenQuickPausesIsNotLost() throws InterruptedException {
        AudioDevice device = new AudioDevice(FORMAT, format -> line(), mNanos::get);
        device.write(new float[100]);
        mIsLineFull = true;
        for (int pause = 0; pause < 3; pause++) {
            device.play();
            assertTrue(mHeldWrites.tryAcquire(10, SECONDS));
            device.pause();
        }
        mIsLineFull = false;
        device.play();
        awaitHeard(100);
        assertEquals(1, mClosed.getCount(), "it was closed, with the sound that it held");
        device.release();
    }

    /** That would wait while the sound system opens another line, or hangs. */
    @Test
    void aDeviceThatStandsIsReleasedWithoutStoppingItsLineAgain() throws InterruptedException {
        AudioDevice device = new AudioDevice(FORMAT, format -> line(), mNanos::get);
        device.write(new float[100]);
        device.play();
        awaitHeard(100);
        device.pause();
        device.release();
        assertTrue(mClosed.await(10, SECONDS));
        assertEquals(1, mStops.availablePermits());
    }

    private List<Short> awaitHeard(int count) throws InterruptedException {
        List<Short> heard = new ArrayList<>();
        while (heard.size() < count) {
            heard.add(Objects.requireNonNull(mHeard.poll(10, SECONDS)));
        }
        return heard;
    }

    private SourceDataLine awaitLine(CountDownLatch found) {
        try {
            return found.await(10, SECONDS) ? line() : null;
        } catch (InterruptedException e) {
            throw new AssertionError(e);
        }
    }

    private SourceDataLine line() {
        Class<?>[] interfaces = {SourceDataLine.class};
        return (SourceDataLine) Proxy.newProxyInstance(null, interfaces, (line, method, arguments) -> {
            switch (method.getName()) {
                case "open" -> mIsLineLost = false;
                case "stop" -> mStops.release();
                case "close" -> mClosed.countDown();
                default -> {}
            }
            return switch (method.getName()) {
                case "write" -> take((byte[]) arguments[0], (int) arguments[1]);
                case "getLongFramePosition" -> Math.round(mLinePosition * 1000);
                default -> null;
            };
        });
    }

    /** The line takes one value at each write, as one does that is stopped in the middle. Its second has a thousand. */
    private int take(byte[] bytes, int offset) throws InterruptedException {
        if (mIsLineLost) {
            return 0;
        }
        if (mIsLineFull) {
            mHeldWrites.release();
            mStops.acquire();
            return 0;
        }
        mHeard.add(ByteBuffer.wrap(bytes).order(ByteOrder.LITTLE_ENDIAN).getShort(offset));
        return Short.BYTES;
    }
}
