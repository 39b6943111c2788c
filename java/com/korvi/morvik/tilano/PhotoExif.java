package com.korvi.morvik.tilano;

import com.drew.imaging.FileTypeDetector;
import com.drew.imaging.ImageProcessingException;
import com.drew.imaging.jpeg.JpegMetadataReader;
import com.drew.imaging.png.PngChunk;
import com.drew.imaging.png.PngChunkReader;
import com.drew.imaging.png.PngChunkType;
import com.drew.imaging.riff.RiffReader;
import com.drew.imaging.tiff.TiffProcessingException;
import com.drew.imaging.tiff.TiffReader;
import com.drew.lang.ByteArrayReader;
import com.drew.lang.RandomAccessReader;
import com.drew.lang.RandomAccessStreamReader;
import com.drew.lang.StreamReader;
import com.drew.metadata.Directory;
import com.drew.metadata.Metadata;
import com.drew.metadata.exif.ExifIFD0Directory;
import com.drew.metadata.exif.ExifReader;
import com.drew.metadata.exif.ExifTiffHandler;
import com.drew.metadata.webp.WebpRiffHandler;
import java.io.BufferedInputStream;
import java.io.IOException;
import java.io.InputStream;
import java.util.List;
import java.util.Set;

/**
 * Reads the EXIF data of a JPEG, PNG, WebP or TIFF file, and nothing else of its metadata: many photos also hold XML,
 * whose parser takes a tenth of a second to start.
 */
final class PhotoExif {
    private static final String PNG_CHUNK = "eXIf";
    private static final String WEBP_CHUNK = "EXIF";
    private static final ExifReader READER = new QuietExifReader();

    private PhotoExif() {}

    /** The orientation as the file has it; null when it has none. */
    static Integer readOrientation(InputStream file) throws IOException, ImageProcessingException {
        Metadata metadata = new Metadata();
        BufferedInputStream in = new BufferedInputStream(file);
        switch (FileTypeDetector.detectFileType(in)) {
            case Jpeg -> JpegMetadataReader.process(metadata, in, List.of(READER));
            case Png -> readPng(in, metadata);
            case WebP -> readWebp(in, metadata);
            // A raw photo of that kind is a TIFF too, and most little-endian ones are taken for it.
            case Tiff, Arw -> READER.extract(new RandomAccessStreamReader(in), metadata);
            default -> {}
        }
        ExifIFD0Directory exif = metadata.getFirstDirectoryOfType(ExifIFD0Directory.class);
        return exif == null ? null : exif.getInteger(ExifIFD0Directory.TAG_ORIENTATION);
    }

    private static void readPng(InputStream in, Metadata metadata) throws IOException, ImageProcessingException {
        Set<PngChunkType> wanted = Set.of(new PngChunkType(PNG_CHUNK));
        for (PngChunk chunk : new PngChunkReader().extract(new StreamReader(in), wanted)) {
            READER.extract(new ByteArrayReader(chunk.getBytes()), metadata);
        }
    }

    private static void readWebp(InputStream in, Metadata metadata) throws IOException, ImageProcessingException {
        new RiffReader().processRiff(new StreamReader(in), new WebpRiffHandler(metadata) {
            @Override
            public boolean shouldAcceptChunk(String name) {
                return name.equals(WEBP_CHUNK);
            }

            @Override
            public void processChunk(String name, byte[] bytes) {
                READER.extract(new ByteArrayReader(bytes), metadata);
            }
        });
    }

    /** Keeps what comes before a fault, as its base does; but that also prints a stack trace. */
    private static final class QuietExifReader extends ExifReader {
        @Override
        public void extract(RandomAccessReader reader, Metadata metadata, int offset, Directory parent) {
            try {
                new TiffReader().processTiff(reader, new ExifTiffHandler(metadata, parent), offset);
            } catch (TiffProcessingException | IOException e) {
                // the photo may be whole although its EXIF data is not
            }
        }
    }
}
