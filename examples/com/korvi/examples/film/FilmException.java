package com.korvi.examples.film;

/** Why there is no film, in one line for the person at the terminal. */
final class FilmException extends Exception {
    FilmException(String message) {
        super(message);
    }
}
