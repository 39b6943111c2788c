package com.korvi.morvik.fx;

/** The scene layer was asked for something that it does not know, such as a class that is none of its types. */
public class FxException extends RuntimeException {
    public FxException(String message) {
        super(message);
    }
}
