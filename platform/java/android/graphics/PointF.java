package android.graphics;

/** A point or a size in fractions of pixels. */
public class PointF {
    public float x;
    public float y;

    public PointF(float x, float y) {
        this.x = x;
        this.y = y;
    }
}
