package com.korvi.platform;

import java.io.BufferedInputStream;
import java.io.FileNotFoundException;
import java.io.IOException;
import java.io.InputStream;
import java.util.Objects;
import javax.imageio.stream.ImageInputStream;
import javax.imageio.stream.MemoryCacheImageInputStream;

/**
 * Reads files by the names that native code uses: device paths are honoured, and names are UTF-8 whatever the locale.
 * (Under the "C" locale the JVM's own files can't have a name beyond ASCII.)
 */
public final class DeviceFile extends NativeObject {
    private static final int BUFFER_SIZE = 64 * 1024;

    private DeviceFile(long handle) {
        super(handle);
    }

    /** A buffered stream of a regular file's bytes. */
    public static InputStream open(String path) throws FileNotFoundException {
        return find(path).buffered();
    }

    /** The same for an image reader, which holds what the file claims against its length. */
    public static ImageInputStream openImage(String path) throws FileNotFoundException {
        DeviceFile file = find(path);
        long length = file.nativeLength();
        return new MemoryCacheImageInputStream(file.buffered()) {
            @Override
            public long length() {
                return length;
            }

            @Override
            public void close() throws IOException {
                super.close();
                file.dispose();
            }
        };
    }

    private static DeviceFile find(String path) throws FileNotFoundException {
        long handle = nativeOpen(path);
        if (handle == 0) {
            throw new FileNotFoundException(path);
        }
        return new DeviceFile(handle);
    }

    private InputStream buffered() {
        return new BufferedInputStream(new Stream(), BUFFER_SIZE);
    }

    private final class Stream extends InputStream {
        @Override
        public int read() throws IOException {
            byte[] one = new byte[1];
            return read(one, 0, 1) < 0 ? -1 : Byte.toUnsignedInt(one[0]);
        }

        @Override
        public int read(byte[] bytes, int offset, int length) throws IOException {
            Objects.checkFromIndexSize(offset, length, bytes.length);
            int count = nativeRead(bytes, offset, Math.min(length, BUFFER_SIZE));
            if (count < 0) {
                throw new IOException("The file can't be read");
            }
            return count == 0 && length > 0 ? -1 : count;
        }

        @Override
        public void close() {
            dispose();
        }
    }

    private static native long nativeOpen(String path);

    private native long nativeLength();

    private native int nativeRead(byte[] bytes, int offset, int length);
}
