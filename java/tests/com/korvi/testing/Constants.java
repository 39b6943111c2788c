package com.korvi.testing;

import static org.junit.jupiter.api.Assertions.assertEquals;

import java.lang.reflect.Field;
import java.lang.reflect.Modifier;
import java.net.URL;
import java.net.URLClassLoader;
import java.util.Arrays;
import java.util.stream.Collectors;

/** The Java half of highlight/jni/tests/JavaConstantsTest.cpp. */
final class Constants {
    private Constants() {}

    /** Expects a line for each whole number that the class makes known, in their order. */
    static void expect(String className, String lines) throws Exception {
        URL[] example = {Build.folder().resolve("lib/film.jar").toUri().toURL()};
        try (URLClassLoader loader = new URLClassLoader(example)) {
            Field[] fields = Class.forName(className, false, loader).getDeclaredFields();
            assertEquals(lines, Arrays.stream(fields).filter(Constants::isKnown).map(Constants::print)
                    .collect(Collectors.joining()));
        }
    }

    private static boolean isKnown(Field field) {
        return Modifier.isStatic(field.getModifiers())
                && !Modifier.isPrivate(field.getModifiers())
                && field.getType() == int.class;
    }

    private static String print(Field field) {
        try {
            field.setAccessible(true);
            return field.getName() + " = " + field.getInt(null) + "\n";
        } catch (IllegalAccessException e) {
            throw new AssertionError(e);
        }
    }
}
