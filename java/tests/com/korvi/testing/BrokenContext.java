package com.korvi.testing;

import android.content.Context;
import android.content.res.AssetManager;

/** The context of an application that throws when it is asked for its assets. */
public final class BrokenContext extends Context {
    public BrokenContext(String packageFolder) {
        super(packageFolder, 1);
    }

    @Override
    public AssetManager getAssets() {
        throw new IllegalStateException("The package is gone");
    }
}
