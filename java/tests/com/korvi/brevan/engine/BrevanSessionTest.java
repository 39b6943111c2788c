package com.korvi.brevan.engine;

import static org.junit.jupiter.api.Assertions.assertFalse;
import static org.junit.jupiter.api.Assertions.assertTrue;

import com.korvi.morvik.fx.FxScene;
import com.korvi.morvik.fx.FxViewObject;
import com.korvi.testing.Build;
import org.junit.jupiter.api.Test;

/** In a JVM of its own, because a package stays for the rest of the process. */
final class BrevanSessionTest {
    private static boolean findsTheEndplate() {
        try (FxScene scene = FxScene.create("endplate.android.tln", true)) {
            return scene != null && scene.isFileLoaded();
        }
    }

    @Test
    void itsPackageIsSearchedLikeAnyOther() {
        try (FxViewObject view = FxViewObject.create(null)) {
            view.setJavaContext(null);
            assertFalse(findsTheEndplate());
            BrevanSession.setPackageResourcePath(Build.folder().resolve("share/morvik/content/endplates").toString());
            assertTrue(findsTheEndplate());
        }
    }
}
