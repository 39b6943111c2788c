package com.korvi.testing;

import java.io.IOException;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Collections;
import java.util.List;
import java.util.jar.JarEntry;
import java.util.jar.JarFile;

/** Where the build that is under test has put things. */
public final class Build {
    private Build() {}

    /** The root of the build: libraries and jars lie in its lib/, programs in its bin/. */
    public static Path folder() {
        return Path.of(System.getProperty("morvik.build"));
    }

    /** The classes of the library's jar whose names begin so. They are not initialised. */
    public static List<Class<?>> classes(String prefix) throws IOException, ClassNotFoundException {
        List<Class<?>> classes = new ArrayList<>();
        try (JarFile jar = new JarFile(folder().resolve("lib/morvik.jar").toFile())) {
            for (JarEntry entry : Collections.list(jar.entries())) {
                String name = entry.getName().replace('/', '.');
                if (name.startsWith(prefix) && name.endsWith(".class")) {
                    String className = name.substring(0, name.length() - ".class".length());
                    classes.add(Class.forName(className, false, Build.class.getClassLoader()));
                }
            }
        }
        return classes;
    }
}
