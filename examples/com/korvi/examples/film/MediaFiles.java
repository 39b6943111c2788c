package com.korvi.examples.film;

import java.io.IOException;
import java.io.UncheckedIOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Comparator;
import java.util.List;
import java.util.Optional;
import java.util.stream.Stream;

/** Finds the photos and videos that the command line means, and says what it leaves out. */
final class MediaFiles {
    private MediaFiles() {}

    /** From one to {@code limit} of them, in the order of their names. An earlier film at {@code output} is none. */
    static List<MediaFile> collect(List<Path> sources, Path output, int limit) throws FilmException {
        List<Path> files = new ArrayList<>();
        for (Path source : sources) {
            if (Files.isDirectory(source)) {
                files.addAll(listFolder(source, output));
            } else {
                refuseToReplace(source, output);
                files.add(source);
            }
        }
        files.sort(Comparator.comparing(Path::toString, String.CASE_INSENSITIVE_ORDER));

        List<MediaFile> media = new ArrayList<>();
        int next = 0;
        while (next < files.size() && media.size() < limit) {
            List<Path> batch = files.subList(next, Math.min(next + limit - media.size(), files.size()));
            media.addAll(readAll(batch));
            next += batch.size();
        }
        if (next < files.size()) {
            System.err.printf("A film holds %d items: leaving out all from %s on%n", limit, files.get(next));
        }
        if (media.isEmpty()) {
            throw new FilmException("There is no photo or video to make a film of");
        }
        return media;
    }

    /** Throws when the film would take the place of a file that it is made of, by whatever name. */
    static void refuseToReplace(Path source, Path output) throws FilmException {
        if (isSameFile(source, output)) {
            throw new FilmException("The film would replace " + source + ": choose another name with -o");
        }
    }

    private static List<Path> listFolder(Path folder, Path output) {
        try (Stream<Path> entries = Files.list(folder)) {
            return entries.filter(entry -> !entry.getFileName().toString().startsWith("."))
                    .filter(entry -> !Files.isDirectory(entry) && !isSameFile(entry, output))
                    .toList();
        } catch (IOException | UncheckedIOException e) {
            System.err.println("Leaving out " + folder + ": the folder cannot be read");
            return List.of();
        }
    }

    private static List<MediaFile> readAll(List<Path> files) {
        List<Optional<MediaFile>> results = files.parallelStream().map(MediaFile::read).toList();
        for (int i = 0; i < files.size(); i++) {
            if (results.get(i).isEmpty()) {
                System.err.println("Leaving out " + files.get(i) + ": it cannot be read as a photo or a video");
            }
        }
        return results.stream().flatMap(Optional::stream).toList();
    }

    private static boolean isSameFile(Path file, Path other) {
        try {
            return Files.isSameFile(file, other);
        } catch (IOException e) {
            return false; // one of them is not there
        }
    }
}
