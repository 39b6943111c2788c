package com.korvi.testing;

import java.nio.file.Path;

/** Where the build that is under test has put things. */
public final class Build {
    private Build() {}

    /** The root of the build: libraries and jars lie in its lib/, programs in its bin/. */
    public static Path folder() {
        return Path.of(System.getProperty("morvik.build"));
    }
}
