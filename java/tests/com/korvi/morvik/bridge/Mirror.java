package com.korvi.morvik.bridge;

import com.korvi.morvik.Point3F;
import java.util.Arrays;
import java.util.stream.Collectors;

/** What the bridge's tests call: it gives back what it gets, and says how that looked to Java. */
final class Mirror {
    boolean flag;
    int number;
    long wide;
    float real;
    double precise;
    String text;
    Point3F point;
    int[] numbers;
    float[] reals;
    String[] texts;
    byte[] bytes = {1, 2, -1};

    Mirror() {}

    Mirror(boolean flag, int number, long wide, float real, double precise, String text) {
        this.flag = flag;
        this.number = number;
        this.wide = wide;
        this.real = real;
        this.precise = precise;
        this.text = text;
    }

    @Override
    public String toString() {
        return flag + " " + number + " " + wide + " " + real + " " + precise + " " + text;
    }

    boolean echo(boolean value) { return value; }
    int echo(int value) { return value; }
    long echo(long value) { return value; }
    float echo(float value) { return value; }
    double echo(double value) { return value; }
    String echo(String value) { return value; }
    Point3F echo(Point3F value) { return value; }
    int[] echo(int[] value) { return value; }
    float[] echo(float[] value) { return value; }
    String[] echo(String[] value) { return value; }
    Object echo(Object value) { return value; }

    static boolean staticEcho(boolean value) { return value; }
    static int staticEcho(int value) { return value; }
    static long staticEcho(long value) { return value; }
    static float staticEcho(float value) { return value; }
    static double staticEcho(double value) { return value; }
    static String staticEcho(String value) { return value; }
    static Point3F staticEcho(Point3F value) { return value; }
    static int[] staticEcho(int[] value) { return value; }
    static float[] staticEcho(float[] value) { return value; }
    static String[] staticEcho(String[] value) { return value; }

    static String units(String text) {
        return text == null ? "null" : text.chars().mapToObj(Integer::toHexString).collect(Collectors.joining(" "));
    }

    static String describe(Object value) {
        return value instanceof Object[] array ? Arrays.toString(array) : String.valueOf(value);
    }

    static int fail() {
        throw new IllegalStateException("as asked");
    }

    static String describeThread() {
        Thread thread = Thread.currentThread();
        boolean seesApplication = thread.getContextClassLoader() == ClassLoader.getSystemClassLoader();
        return thread.getName() + (thread.isDaemon() ? ", daemon" : "") + (seesApplication ? ", system loader" : "");
    }

    @SuppressWarnings("removal")
    static void forbidExit() {
        System.setSecurityManager(new SecurityManager() {
            @Override
            public void checkPermission(java.security.Permission permission) {}

            @Override
            public void checkExit(int status) {
                throw new SecurityException();
            }
        });
    }
}
