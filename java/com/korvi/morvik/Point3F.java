package com.korvi.morvik;

/** A position or a size in a scene. */
public class Point3F {
    public float x;
    public float y;
    public float z;

    public Point3F(float x, float y, float z) {
        this.x = x;
        this.y = y;
        this.z = z;
    }
}
