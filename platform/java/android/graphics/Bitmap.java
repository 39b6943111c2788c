package android.graphics;

import com.korvi.platform.NativeObject;
import java.util.Objects;
import java.util.concurrent.atomic.AtomicLong;

/**
 * A picture whose pixels live in native memory. Colours given and returned as ints are 0xAARRGGBB and not
 * premultiplied. Whatever needs the pixels of a recycled bitmap throws an IllegalStateException.
 */
public final class Bitmap extends NativeObject {
    /** How a pixel is stored. */
    public enum Config {
        ALPHA_8(8, 1),
        RGB_565(4, 2),
        ARGB_4444(7, 2),
        ARGB_8888(1, 4);

        private final int mNativeFormat;
        private final int mBytesPerPixel;

        Config(int nativeFormat, int bytesPerPixel) {
            mNativeFormat = nativeFormat;
            mBytesPerPixel = bytesPerPixel;
        }

        private static Config of(int nativeFormat) {
            for (Config config : values()) {
                if (config.mNativeFormat == nativeFormat) {
                    return config;
                }
            }
            throw new IllegalArgumentException("No such bitmap format: " + nativeFormat);
        }
    }

    private static final long BYTES_BETWEEN_COLLECTIONS = 128 << 20;
    private static final AtomicLong sBytesSinceCollection = new AtomicLong();

    private final int mWidth;
    private final int mHeight;
    private final Config mConfig;
    private boolean mHasAlpha;
    private byte[] mNinePatchChunk; // native code reads it by this name

    // Only native code makes bitmaps, around pixels that it has.
    private Bitmap(long handle, int width, int height, int nativeFormat, boolean hasAlpha) {
        super(handle);
        mWidth = width;
        mHeight = height;
        mConfig = Config.of(nativeFormat);
        mHasAlpha = hasAlpha;
        collectNowAndThen(getRowBytes() * height);
    }

    /** A new bitmap of transparent black. */
    public static Bitmap createBitmap(int width, int height, Config config) {
        checkSize(width, height);
        return nativeCreate(width, height, config.mNativeFormat, config != Config.RGB_565);
    }

    /**
     * A copy in another size, or the bitmap itself when it has that size. With {@code filter} every new pixel is a mean
     * of the area that it stands for; without, it is the nearest old one.
     */
    public static Bitmap createScaledBitmap(Bitmap source, int width, int height, boolean filter) {
        checkSize(width, height);
        if (width == source.mWidth && height == source.mHeight) {
            return source;
        }
        return source.nativeScale(width, height, filter, source.mHasAlpha);
    }

    public int getWidth() {
        return mWidth;
    }

    public int getHeight() {
        return mHeight;
    }

    public Config getConfig() {
        return mConfig;
    }

    public int getRowBytes() {
        return mWidth * mConfig.mBytesPerPixel;
    }

    /** False when all pixels are known to be opaque. */
    public boolean hasAlpha() {
        return mHasAlpha;
    }

    public void setHasAlpha(boolean hasAlpha) {
        mHasAlpha = hasAlpha && mConfig != Config.RGB_565;
    }

    /** The "npTc" chunk of the PNG it was decoded from, in this machine's byte order; else null. */
    public byte[] getNinePatchChunk() {
        return mNinePatchChunk;
    }

    void setNinePatchChunk(byte[] chunk) {
        mNinePatchChunk = chunk;
    }

    public int getPixel(int x, int y) {
        int[] color = new int[1];
        getPixels(color, 0, 1, x, y, 1, 1);
        return color[0];
    }

    /** Copies an area into {@code colors}, from {@code offset} on, with {@code stride} entries from row to row. */
    public void getPixels(int[] colors, int offset, int stride, int x, int y, int width, int height) {
        Objects.requireNonNull(colors);
        checkArea(x, y, width, height);
        for (int row = 0; row < height; row++) {
            nativeGetRow(colors, offset + row * stride, x, y + row, width);
        }
    }

    /** The reverse of {@link #getPixels}. */
    public void setPixels(int[] colors, int offset, int stride, int x, int y, int width, int height) {
        Objects.requireNonNull(colors);
        checkArea(x, y, width, height);
        for (int row = 0; row < height; row++) {
            nativeSetRow(colors, offset + row * stride, x, y + row, width);
        }
    }

    /** Gives every pixel that colour. */
    public native void eraseColor(int color);

    /** Gives the pixels back now, or as soon as native code has unlocked them. */
    public void recycle() {
        dispose();
    }

    public boolean isRecycled() {
        return isDisposed();
    }

    /**
     * The picture of a WebP file, at a fraction of its size if it has more than {@code maxPixels}; null for any other
     * file, and for one that claims more than {@code limit}.
     */
    static native Bitmap decodeWebp(String path, int maxPixels, int limit);

    /** Whether a JPEG file has no data for some of its pixels, which its reader fills with grey. */
    static native boolean lacksPixels(String path, int maxPasses);

    /** Fills an ARGB_8888 bitmap from the bytes of 1 (grey), 3 (B, G, R) or 4 (A, B, G, R) interleaved channels. */
    native void setInterleaved(byte[] samples, int channels);

    /** Lays another bitmap over this one, with its corner at (left, top). What sticks out is cut off. */
    native void blend(Bitmap source, int left, int top);

    private static void checkSize(int width, int height) {
        if (width < 1 || height < 1) {
            throw new IllegalArgumentException("A bitmap can't be " + width + " x " + height);
        }
    }

    private void checkArea(int x, int y, int width, int height) {
        Objects.checkFromIndexSize(x, width, mWidth);
        Objects.checkFromIndexSize(y, height, mHeight);
    }

    // Native code drops bitmaps without recycling them. The collector doesn't see their pixels, and the few bytes of
    // the Java objects would never give it a reason to run.
    private static void collectNowAndThen(int newBytes) {
        if (sBytesSinceCollection.addAndGet(newBytes) > BYTES_BETWEEN_COLLECTIONS) {
            sBytesSinceCollection.set(0);
            System.gc();
        }
    }

    private static native Bitmap nativeCreate(int width, int height, int nativeFormat, boolean hasAlpha);

    private native Bitmap nativeScale(int width, int height, boolean filter, boolean hasAlpha);

    private native void nativeGetRow(int[] colors, int offset, int x, int y, int count);

    private native void nativeSetRow(int[] colors, int offset, int x, int y, int count);
}
