package com.korvi.brevan;

import android.graphics.Bitmap;

/** Receives a player's picture, once for each request, on the render thread. */
@FunctionalInterface
public interface ISnapshotCallback {
    /**
     * As wide as the player's surface, and 16 to 9. To recycle it frees its memory at once, but need not be. Null when
     * no picture could be taken.
     */
    void onSnapshot(Bitmap bitmap);
}
