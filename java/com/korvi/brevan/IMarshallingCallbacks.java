package com.korvi.brevan;

/**
 * Turns the ids of a stored script into items again, while the script is read. A single null makes that fail. So
 * return the item of a deleted file too, then take it out of the media list, or choose other music, and render again.
 */
public interface IMarshallingCallbacks {
    IMediaItem loadMediaItem(String id);

    /** Is not called for the music of the theme manager. */
    IMusicItem loadMusicItem(String id);
}
