package com.korvi.examples.film;

import java.io.IOException;
import java.io.UncheckedIOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Comparator;
import java.util.HashMap;
import java.util.List;
import java.util.Map;
import java.util.Optional;
import java.util.Set;
import java.util.TreeMap;
import java.util.concurrent.ForkJoinPool;
import java.util.concurrent.ForkJoinTask;
import java.util.regex.Pattern;
import java.util.stream.Collectors;
import java.util.stream.IntStream;
import java.util.stream.Stream;

/**
 * The photos and videos that the command line means, in the order of their names. They are read side by side, and,
 * unless they are many, from the start on, so that the engine may start meanwhile.
 */
final class MediaFiles implements AutoCloseable {
    private static final int FEW = 100;
    private static final Pattern NUMBER = Pattern.compile("0*(\\d+)");

    private final Set<Path> mNamed; // in full
    private final List<Path> mFiles;
    private final Map<Path, ForkJoinTask<Optional<MediaFile>>> mReadings = new HashMap<>();

    /** An earlier film at {@code output} is none of them. One that is named beside its folder is taken once. */
    MediaFiles(List<Path> sources, Path output) throws FilmException {
        mNamed = sources.stream().map(MediaFiles::inFull).collect(Collectors.toSet());
        List<Path> files = new ArrayList<>();
        for (Path source : sources) {
            if (Files.isDirectory(source)) {
                files.addAll(listFolder(source, output));
            } else if (Files.notExists(source)) {
                throw new FilmException("There is no file or folder named " + source);
            } else {
                files.add(source);
            }
        }
        files.sort(Comparator.comparing(MediaFiles::sortingName, String.CASE_INSENSITIVE_ORDER));
        mFiles = files;
        if (files.size() <= FEW) {
            files.forEach(this::startReading);
        }
    }

    /** From one to {@code limit} of them, evenly from the first to the last. Says what it leaves out. */
    List<MediaFile> take(int limit, ProgressBar bar) throws FilmException {
        Map<Integer, MediaFile> media = new TreeMap<>(); // by their places
        List<Integer> left = IntStream.range(0, mFiles.size()).boxed().collect(Collectors.toList());
        while (media.size() < limit && !left.isEmpty()) { // again for those that can't be read
            List<Integer> chosen = spread(left, limit - media.size());
            left.removeAll(chosen);
            chosen.forEach(place -> startReading(mFiles.get(place)));
            for (int place : chosen) {
                Path file = mFiles.get(place);
                mReadings.get(file).join().ifPresentOrElse(
                        found -> media.put(place, found),
                        () -> bar.say("Leaving out " + file + ": " + explain(file)));
                bar.show(media.size() * ProgressBar.READ / Math.min(limit, mFiles.size()));
            }
        }
        if (media.isEmpty()) {
            throw new FilmException("There is no photo or video to make a film of"
                    + (mFiles.isEmpty() ? ". Folders within a folder are not searched" : ""));
        }
        if (!left.isEmpty()) {
            bar.say("Leaving out %d of %d files, spread evenly: a film holds %d items"
                    .formatted(left.size(), mFiles.size(), limit));
        }
        return List.copyOf(media.values());
    }

    /** Reads no more of them. */
    @Override
    public void close() {
        mReadings.values().forEach(reading -> reading.cancel(false));
    }

    /** By whatever names; false when one of them is not there. */
    static boolean isSameFile(Path file, Path other) {
        try {
            return Files.isSameFile(file, other);
        } catch (IOException e) {
            return false;
        }
    }

    private static Path inFull(Path file) {
        return file.toAbsolutePath().normalize();
    }

    private void startReading(Path file) {
        mReadings.computeIfAbsent(file, path -> ForkJoinPool.commonPool().submit(() -> read(path)));
    }

    private Optional<MediaFile> read(Path file) {
        return isUnwantedFilm(file) ? Optional.empty() : MediaFile.read(file);
    }

    private String explain(Path file) {
        return isUnwantedFilm(file) ? "an earlier film is only taken if you name it" : MediaFile.explain(file);
    }

    /** People write their films into the folder of their photos, and then make another one of it. */
    private boolean isUnwantedFilm(Path file) {
        return !mNamed.contains(inFull(file)) && EarlierFilm.isAt(file);
    }

    private static List<Integer> spread(List<Integer> places, int count) {
        if (places.size() <= count) {
            return List.copyOf(places);
        }
        return IntStream.range(0, count)
                .mapToObj(i -> places.get((int) ((i + 0.5) * places.size() / count)))
                .toList();
    }

    // People count "photo2" before "photo10": a number sorts by how many digits it has, and then by these.
    private static String sortingName(Path file) {
        return NUMBER.matcher(file.toString())
                .replaceAll(number -> (char) ('0' + number.group(1).length()) + number.group(1));
    }

    private List<Path> listFolder(Path folder, Path output) {
        try (Stream<Path> entries = Files.list(folder)) {
            return entries.filter(MediaFile::isPhotoOrVideo)
                    .filter(entry -> !entry.getFileName().toString().startsWith("."))
                    .filter(entry -> !Files.isDirectory(entry) && !isSameFile(entry, output))
                    .filter(entry -> !mNamed.contains(inFull(entry)) || !EarlierFilm.isAt(entry))
                    .toList();
        } catch (IOException | UncheckedIOException e) {
            System.err.println("Leaving out " + folder + ": the folder cannot be read");
            return List.of();
        }
    }
}
