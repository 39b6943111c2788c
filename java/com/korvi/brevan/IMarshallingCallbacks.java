package com.korvi.brevan;

/** Turns the ids of a stored script into items again, while the script is read. */
public interface IMarshallingCallbacks {
    /** Null when the id is not known. */
    IMediaItem loadMediaItem(String id);

    /** Null when the id is not known. The music of the theme manager needs no answer. */
    IMusicItem loadMusicItem(String id);
}
