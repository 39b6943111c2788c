package com.korvi.brevan;

/** A track for the background. The engine keeps it, and asks it again and again, on any thread. */
public interface IMusicItem {
    int GENRE_ELECTRONIC = 0;
    int GENRE_ENERGY = 1;
    int GENRE_FAMILY = 2;
    int GENRE_RELAX = 3;
    int GENRE_ROCK = 4;

    /** The path of the file. */
    String getFilename();

    /** Where the part to use begins. */
    int getStartTimeMs();

    /** Where it ends. */
    int getEndTimeMs();

    /** In the order of their times; there may be none. They do not change how long an item is shown. */
    Beat[] getBeats();

    /** What scripts store; {@link IMarshallingCallbacks} turn it into the item again. */
    String getId();

    String getTitle();

    /** Any of the GENRE constants. */
    int[] getGenres();
}
