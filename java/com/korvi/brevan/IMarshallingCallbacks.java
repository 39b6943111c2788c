package com.korvi.brevan;

/**
 * Turns the ids of a stored script into items again, while the script is read. A single null makes that fail. So
 * return the item of a deleted file too, then take it out of the media list, or choose other music, and render again.
 */
public interface IMarshallingCallbacks {
    IMediaItem loadMediaItem(String id);

    /** The music of the theme manager needs no answer. */
    IMusicItem loadMusicItem(String id);
}
