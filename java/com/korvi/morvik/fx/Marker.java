package com.korvi.morvik.fx;

/** A named range of frames on a timeline. It is a copy: changing it changes nothing. */
public final class Marker {
    public String Name;
    public int StartFrame;

    /** The last frame that belongs to it. */
    public int EndFrame;

    public Marker() {}
}
