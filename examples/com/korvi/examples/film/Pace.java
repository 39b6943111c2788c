package com.korvi.examples.film;

import com.korvi.brevan.Beat;
import com.korvi.brevan.engine.MusicItemWrapper;
import com.korvi.brevan.engine.ThemeManagerWrapper;
import com.korvi.brevan.engine.ThemeWrapper;
import java.util.Arrays;

/**
 * Keeps the cuts on the beat. Photos and long videos last a whole number of the beats of a theme's music. A shorter
 * video lasts as long as it says, and would put every cut after it off the beat.
 */
record Pace(int beatMs) {
    /** For music whose beats are not known, or none. */
    static final Pace FREE = new Pace(1);

    /** The generator shows no more than this of a video. */
    static final int LONGEST_SHOWN_MS = 4500;

    /** That of the main beats of the theme's own music. */
    static Pace of(ThemeWrapper theme, ThemeManagerWrapper themes) {
        String[] tracks = theme.getRecommendedMusicUris();
        if (tracks.length == 0) {
            return FREE;
        }
        try (MusicItemWrapper track = themes.getMusic(tracks[0])) {
            int[] timesMs = Arrays.stream(track.getBeats())
                    .filter(beat -> beat.getType() == Beat.MAIN)
                    .mapToInt(Beat::getTimeMs)
                    .toArray();
            return timesMs.length < 2 ? FREE : new Pace(timesMs[1] - timesMs[0]);
        }
    }

    /** Has a short video end on its last whole beat. A long one stays: its transitions are made of the rest. */
    MediaFile fit(MediaFile file) {
        int durationMs = file.durationMs();
        if (durationMs < beatMs || durationMs >= LONGEST_SHOWN_MS) {
            return file;
        }
        return new MediaFile(file.path(), file.type(), file.format(), durationMs - durationMs % beatMs);
    }
}
