package com.korvi.morvik.tilano;

/** The Java name of a text span's look. The library resolves the class when it starts, and never calls it. */
final class RichTextVisualAttributes {
    private RichTextVisualAttributes() {}
}
