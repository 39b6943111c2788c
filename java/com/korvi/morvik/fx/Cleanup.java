package com.korvi.morvik.fx;

import java.lang.ref.Cleaner;

/** Gives back what wrappers hold when nobody has closed them. */
final class Cleanup {
    static final Cleaner CLEANER = Cleaner.create();

    private Cleanup() {}
}
