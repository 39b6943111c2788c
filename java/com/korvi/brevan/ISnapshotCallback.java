package com.korvi.brevan;

import android.graphics.Bitmap;

/** Receives a player's picture, once for each request, on the render thread. */
@FunctionalInterface
public interface ISnapshotCallback {
    /** Null when no picture could be taken. */
    void onSnapshot(Bitmap bitmap);
}
