package com.korvi.testing;

import static org.junit.jupiter.api.Assertions.assertEquals;

import com.korvi.morvik.NativeLibrary;
import org.junit.jupiter.api.Test;

/** The Java half of testing/tests/JvmTest.cpp. */
final class JvmChecks {
    private static native int fixture();

    @Test
    void seesTheFixture() {
        NativeLibrary.load();
        assertEquals(7, fixture());
    }

    static void parse(String number) {
        Integer.parseInt(number);
    }

    /** Exits with the given code, or never. */
    public static void main(String[] arguments) throws InterruptedException {
        if (arguments.length == 0) {
            Thread.currentThread().join();
        }
        System.out.println("leaving");
        System.exit(Integer.parseInt(arguments[0]));
    }
}
