package com.korvi.morvik.tilano;

/** Where an {@link AudioDevice} sends its sound. It starts paused. Any thread may use it, and no call waits long. */
interface AudioOutput {
    /** Queues the values of the channels in turns, and keeps the array. */
    void write(float[] values);

    void play();

    void pause();

    void setVolume(float volume);

    /** Leaves out about that much of the sound that comes next. It counts as played at once. */
    void skip(double seconds);

    /** The seconds that have been played. */
    double position();

    void close();
}
