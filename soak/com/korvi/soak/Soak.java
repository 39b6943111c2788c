package com.korvi.soak;

import com.korvi.brevan.engine.ScriptWrapper;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;
import java.util.Map;
import java.util.Random;
import java.util.TreeMap;

/**
 * Short exports in a row, each disturbed at random, while a second player seeks. Ends with an exception at the first
 * that goes wrong or hangs, or when the process has grown.
 *
 * <p>Arguments: "interrupt" or "damage", the number of exports, a seed, a folder of media, and an empty folder.
 */
public final class Soak {
    private static final int REPORT_EVERY = 10;

    /** More than a player loads ahead. */
    private static final int DAMAGED_ITEMS = 4;

    private Soak() {}

    public static void main(String[] arguments) throws Exception {
        boolean damagesMedia = arguments[0].equals("damage");
        int count = Integer.parseInt(arguments[1]);
        Random random = new Random(Long.parseLong(arguments[2]));
        List<Item> media = Item.listFolder(Path.of(arguments[3]));
        Path scratch = Path.of(arguments[4]);
        Path copies = Files.createDirectory(scratch.resolve("media"));
        Path film = Files.createDirectory(scratch.resolve("films")).resolve("film.mp4");

        Map<Trial.Outcome, Integer> outcomes = new TreeMap<>();
        List<Footprint> footprints = new ArrayList<>();
        Watchdog watchdog = new Watchdog();
        try (Scripts scripts = new Scripts(random);
                Seeker seeker = new Seeker(scripts.render(media), random.nextLong())) {
            for (int done = 1; done <= count; done++) {
                int itemCount = damagesMedia ? DAMAGED_ITEMS : 1 + random.nextInt(2);
                List<Item> items = copySome(media, itemCount, copies, random);
                try (ScriptWrapper script = scripts.render(items)) {
                    Trial trial = new Trial(script, film, new Random(random.nextLong()));
                    Trial.Outcome outcome = damagesMedia ? trial.runDamaging(items, media) : trial.runInterrupting();
                    outcomes.merge(outcome, 1, Integer::sum);
                }
                seeker.requirePlayback();
                watchdog.feed();
                footprints.add(Footprint.measure());
                if (done % REPORT_EVERY == 0 || done == count) {
                    System.out.printf("%4d exports %s: %s%n", done, outcomes, footprints.get(done - 1));
                }
            }
        }
        Footprint.requireFlat(footprints);
    }

    private static List<Item> copySome(List<Item> media, int count, Path folder, Random random) throws Exception {
        List<Item> copies = new ArrayList<>();
        for (int i = 0; i < count; i++) {
            copies.add(media.get(random.nextInt(media.size())).copyTo(folder, i + "-"));
        }
        return copies;
    }
}
