package com.korvi.brevan.engine;

import com.korvi.morvik.fx.NativeId;

/**
 * The base of the highlight engine's wrappers. Each one that the engine hands out is new, equal to no other, and to be
 * closed on its own. The engine's objects keep what they need: a theme may be closed once a generator uses it, a script
 * once a player has it. Where the engine has an empty text, Java gets null.
 */
public abstract class ZarvoBaseWrapper extends NativeId {
    ZarvoBaseWrapper(int index, int code, boolean strong) {
        super(index, code, strong);
    }
}
