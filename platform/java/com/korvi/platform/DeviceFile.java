package com.korvi.platform;

import java.io.BufferedInputStream;
import java.io.FileNotFoundException;
import java.io.IOException;
import java.io.InputStream;
import java.util.Objects;
import javax.imageio.stream.ImageInputStream;
import javax.imageio.stream.ImageInputStreamImpl;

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
        return new BufferedInputStream(find(path).new Stream(), BUFFER_SIZE);
    }

    /** The same for an image reader, which may seek in it, and holds what the file claims against its length. */
    public static ImageInputStream openImage(String path) throws FileNotFoundException {
        return find(path).new ImageStream();
    }

    private static DeviceFile find(String path) throws FileNotFoundException {
        long handle = nativeOpen(path);
        if (handle == 0) {
            throw new FileNotFoundException(path);
        }
        return new DeviceFile(handle);
    }

    /** The number of bytes read, which is 0 at the end. */
    private int readAt(long position, byte[] bytes, int offset, int length) throws IOException {
        int count = nativeRead(position, bytes, offset, Math.min(length, BUFFER_SIZE));
        if (count < 0) {
            throw new IOException("The file can't be read");
        }
        return count;
    }

    private final class Stream extends InputStream {
        private long mPosition;

        @Override
        public int read() throws IOException {
            byte[] one = new byte[1];
            return read(one, 0, 1) < 0 ? -1 : Byte.toUnsignedInt(one[0]);
        }

        @Override
        public int read(byte[] bytes, int offset, int length) throws IOException {
            Objects.checkFromIndexSize(offset, length, bytes.length);
            int count = readAt(mPosition, bytes, offset, length);
            mPosition += count;
            return count == 0 && length > 0 ? -1 : count;
        }

        @Override
        public void close() {
            dispose();
        }
    }

    // Keeps no more of the file than its buffer: a scan has hundreds of megabytes, and several are read side by side.
    private final class ImageStream extends ImageInputStreamImpl {
        private final long mLength = nativeLength();
        private final byte[] mBuffer = new byte[BUFFER_SIZE];
        private long mBufferStart;
        private int mBufferCount;

        @Override
        public int read() throws IOException {
            checkClosed();
            bitOffset = 0;
            return fillBuffer() ? Byte.toUnsignedInt(mBuffer[(int) (streamPos++ - mBufferStart)]) : -1;
        }

        // Some image readers take it for granted that they get all they ask for.
        @Override
        public int read(byte[] bytes, int offset, int length) throws IOException {
            Objects.checkFromIndexSize(offset, length, bytes.length);
            checkClosed();
            bitOffset = 0;
            int count = 0;
            while (count < length && fillBuffer()) {
                int start = (int) (streamPos - mBufferStart);
                int part = Math.min(length - count, mBufferCount - start);
                System.arraycopy(mBuffer, start, bytes, offset + count, part);
                streamPos += part;
                count += part;
            }
            return count == 0 && length > 0 ? -1 : count;
        }

        /** False at the end of the file. */
        private boolean fillBuffer() throws IOException {
            if (streamPos < mBufferStart || streamPos >= mBufferStart + mBufferCount) {
                mBufferCount = readAt(streamPos, mBuffer, 0, BUFFER_SIZE);
                mBufferStart = streamPos;
            }
            return mBufferCount > 0;
        }

        @Override
        public long length() {
            return mLength;
        }

        @Override
        public void close() throws IOException {
            super.close();
            dispose();
        }
    }

    private static native long nativeOpen(String path);

    private native long nativeLength();

    private native int nativeRead(long position, byte[] bytes, int offset, int length);
}
