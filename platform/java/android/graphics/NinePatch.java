package android.graphics;

/** A picture of which only some columns and rows stretch, so that its corners keep their shape. */
public class NinePatch {
    private final Bitmap mBitmap; // native code reads it by this name
    private final int[] mColumnEdges;
    private final int[] mRowEdges;

    /** @param chunk as {@link Bitmap#getNinePatchChunk} gives it */
    public NinePatch(Bitmap bitmap, byte[] chunk) {
        if (!NinePatchChunk.isWhole(chunk)) {
            throw new IllegalArgumentException("Not a nine-patch chunk");
        }
        mBitmap = bitmap;
        mColumnEdges = edges(NinePatchChunk.xDivisions(chunk), bitmap.getWidth());
        mRowEdges = edges(NinePatchChunk.yDivisions(chunk), bitmap.getHeight());
    }

    public Bitmap getBitmap() {
        return mBitmap;
    }

    public void draw(Canvas canvas, Rect bounds) {
        int[] xs = stretch(mColumnEdges, bounds.left, bounds.width());
        int[] ys = stretch(mRowEdges, bounds.top, bounds.height());
        for (int row = 0; row + 1 < ys.length; row++) {
            for (int column = 0; column + 1 < xs.length; column++) {
                Rect patch = new Rect(mColumnEdges[column], mRowEdges[row], mColumnEdges[column + 1], mRowEdges[row + 1]);
                canvas.drawBitmap(mBitmap, patch, new Rect(xs[column], ys[row], xs[column + 1], ys[row + 1]));
            }
        }
    }

    // The edges of the patches along one side, from 0 to its size. Every second patch stretches.
    private static int[] edges(int[] divisions, int size) {
        int[] edges = new int[divisions.length + 2];
        for (int i = 0; i < divisions.length; i++) {
            edges[i + 1] = Math.max(edges[i], Math.min(divisions[i], size));
        }
        edges[edges.length - 1] = size;
        return edges;
    }

    // Where the edges land. The fixed patches give way only when there is no other way to fill the length.
    private static int[] stretch(int[] edges, int start, int length) {
        int stretchy = 0;
        for (int i = 1; i + 1 < edges.length; i += 2) {
            stretchy += edges[i + 1] - edges[i];
        }
        int fixed = edges[edges.length - 1] - stretchy;
        boolean keepsFixed = stretchy > 0 && length >= fixed;
        double fixedScale = keepsFixed ? 1 : (double) length / fixed;
        double stretchyScale = keepsFixed ? (double) (length - fixed) / stretchy : 0;

        int[] placed = new int[edges.length];
        placed[0] = start;
        double position = start;
        for (int i = 0; i + 1 < edges.length; i++) {
            position += (edges[i + 1] - edges[i]) * (i % 2 == 0 ? fixedScale : stretchyScale);
            placed[i + 1] = (int) Math.round(position);
        }
        return placed;
    }
}
