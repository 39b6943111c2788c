package com.korvi.examples.film;

import java.io.IOException;
import java.io.UncheckedIOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Comparator;
import java.util.List;
import java.util.Optional;
import java.util.concurrent.ForkJoinPool;
import java.util.concurrent.ForkJoinTask;
import java.util.stream.Stream;

/**
 * The photos and videos that the command line means, in the order of their names. They are read side by side, from the
 * start on, so that the engine may start meanwhile.
 */
final class MediaFiles implements AutoCloseable {
    private final List<Path> mFiles;
    private final List<ForkJoinTask<Optional<MediaFile>>> mReadings;

    /** An earlier film at {@code output} is none of them. */
    MediaFiles(List<Path> sources, Path output) throws FilmException {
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
        mFiles = files;
        mReadings = files.stream()
                .map(file -> ForkJoinPool.commonPool().submit(() -> MediaFile.read(file)))
                .toList();
    }

    /** From one to {@code limit} of them. Says what it leaves out. */
    List<MediaFile> take(int limit) throws FilmException {
        List<MediaFile> media = new ArrayList<>();
        for (int i = 0; i < mFiles.size(); i++) {
            if (media.size() == limit) {
                System.err.printf("A film holds %d items: leaving out all from %s on%n", limit, mFiles.get(i));
                break;
            }
            Optional<MediaFile> file = mReadings.get(i).join();
            if (file.isEmpty()) {
                System.err.println("Leaving out " + mFiles.get(i) + ": it cannot be read as a photo or a video");
            }
            file.ifPresent(media::add);
        }
        if (media.isEmpty()) {
            throw new FilmException("There is no photo or video to make a film of");
        }
        return media;
    }

    /** Reads no more of them. */
    @Override
    public void close() {
        mReadings.forEach(reading -> reading.cancel(false));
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

    private static boolean isSameFile(Path file, Path other) {
        try {
            return Files.isSameFile(file, other);
        } catch (IOException e) {
            return false; // one of them is not there
        }
    }
}
