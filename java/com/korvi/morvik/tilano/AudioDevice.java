package com.korvi.morvik.tilano;

/**
 * Plays the sound of one clip: aloud where the machine can, and otherwise in silence at the same pace. It starts paused.
 * Any thread may use it.
 */
public final class AudioDevice {
    private final AudioOutput mOutput;

    public AudioDevice(int sampleRate, int channelCount) {
        AudioOutput line = LineOutput.open(sampleRate, channelCount);
        mOutput = line != null ? line : new ClockedOutput(sampleRate, channelCount, System::nanoTime);
    }

    /** Queues the frame's sound without waiting. The frame may be released afterwards. */
    public void write(MediaFrame frame) {
        if (frame.sound() != null) {
            mOutput.write(frame.sound());
        }
    }

    public void play() {
        mOutput.play();
    }

    public void pause() {
        mOutput.pause();
    }

    /** A linear gain, also for what is queued already. */
    public void setVolume(float volume) {
        mOutput.setVolume(volume);
    }

    /** Leaves out about that many seconds of the sound that comes next, without a click. They count as played. */
    public void skip(float seconds) {
        mOutput.skip(seconds);
    }

    /** The seconds that have been played. It stands still while the device is paused or has nothing to play. */
    public float getCurrentPosition() {
        return (float) mOutput.position();
    }

    public void release() {
        mOutput.close();
    }
}
