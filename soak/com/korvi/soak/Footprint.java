package com.korvi.soak;

import java.io.File;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.List;
import java.util.function.ToLongFunction;

/** What this process holds between two exports. */
record Footprint(long mebibytes, long threads, long descriptors) {
    /** With fewer, the process is still meeting themes and shaders for the first time. */
    private static final int FEWEST_TO_JUDGE = 90;

    private static final double MOST_GROWTH = 1.15;

    static Footprint measure() throws IOException {
        String resident = Files.readAllLines(Path.of("/proc/self/status")).stream()
                .filter(line -> line.startsWith("VmRSS:"))
                .findFirst()
                .orElseThrow();
        long kibibytes = Long.parseLong(resident.replaceAll("\\D", ""));
        return new Footprint(kibibytes / 1024, countEntries("/proc/self/task"), countEntries("/proc/self/fd"));
    }

    /** Compares the last third of a run with the middle one. */
    static void requireFlat(List<Footprint> run) {
        if (run.size() < FEWEST_TO_JUDGE) {
            System.out.println("Too few exports to tell whether the process grows");
            return;
        }
        int third = run.size() / 3;
        Footprint before = least(run.subList(third, 2 * third));
        Footprint after = least(run.subList(2 * third, run.size()));
        if (after.mebibytes > before.mebibytes * MOST_GROWTH
                || after.threads > before.threads * MOST_GROWTH
                || after.descriptors > before.descriptors * MOST_GROWTH) {
            throw new AssertionError("The process grew from " + before + " to " + after);
        }
    }

    // What the second player holds comes and goes; a leak lifts the floor.
    private static Footprint least(List<Footprint> some) {
        return new Footprint(
                least(some, Footprint::mebibytes), least(some, Footprint::threads), least(some, Footprint::descriptors));
    }

    private static long least(List<Footprint> some, ToLongFunction<Footprint> figure) {
        return some.stream().mapToLong(figure).min().orElseThrow();
    }

    private static long countEntries(String folder) {
        return new File(folder).list().length;
    }

    @Override
    public String toString() {
        return String.format("%d MiB, %d threads, %d descriptors", mebibytes, threads, descriptors);
    }
}
