package com.korvi.soak;

import com.korvi.brevan.IMediaItem;
import com.korvi.brevan.engine.GeneratorWrapper;
import com.korvi.brevan.engine.ScriptWrapper;
import com.korvi.brevan.engine.ThemeManagerWrapper;
import com.korvi.brevan.engine.ThemeWrapper;
import java.util.List;
import java.util.Random;

/** Renders each script in a theme of chance. */
final class Scripts implements AutoCloseable {
    private final ThemeManagerWrapper mThemes = ThemeManagerWrapper.New(System.getProperty("morvik.content"));
    private final Random mRandom;

    Scripts(Random random) {
        mRandom = random;
    }

    ScriptWrapper render(List<Item> items) {
        try (GeneratorWrapper generator = GeneratorWrapper.New(mThemes);
                ThemeWrapper theme = mThemes.getTheme(mRandom.nextInt(mThemes.getThemeCount()))) {
            generator.useTheme(theme);
            generator.setMediaList(items.toArray(IMediaItem[]::new));
            return generator.renderToScript();
        }
    }

    @Override
    public void close() {
        mThemes.close();
    }
}
