package com.korvi.morvik.fx;

import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertFalse;
import static org.junit.jupiter.api.Assertions.assertNull;
import static org.junit.jupiter.api.Assertions.assertSame;
import static org.junit.jupiter.api.Assertions.assertTrue;

import android.content.Context;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import org.junit.jupiter.api.Test;
import org.junit.jupiter.api.io.TempDir;

class ResourceAccessWrapperTest {
    @TempDir Path folder;

    /** Makes a package with one asset and returns its path. */
    private String makePackage(String name, String asset, String text) throws IOException {
        Path file = folder.resolve(name).resolve(asset);
        Files.createDirectories(file.getParent());
        Files.writeString(file, text);
        return folder.resolve(name).toString();
    }

    @Test
    void findsTheAssetsOfPackagesEvenWhenTheirFoldersShareAName() throws IOException {
        Context context = new Context(Path.of(makePackage("app/assets", "own.tln", "")));
        String other = makePackage("themes/assets", "scenes/other.tln", "");
        ResourceAccessWrapper resources = new ResourceAccessWrapper(context);

        assertTrue(resources.assetPathContainsAssetFile(other, "scenes/other.tln"));
        assertFalse(resources.assetPathContainsAssetFile(other, "../../app/assets/own.tln"));
        assertTrue(resources.getAssetManagerFromProcessName(resources.validateAssetPath(other)).contains("scenes/other.tln"));
        assertSame(context.getAssets(),
            resources.getAssetManagerFromProcessName(resources.validateAssetPath(context.getPackageResourcePath())));
    }

    @Test
    void answersNothingWithoutAContextOrAPackage() {
        ResourceAccessWrapper resources = new ResourceAccessWrapper(null);
        assertNull(resources.getDefaultAssetManager());
        assertNull(resources.getResourceString(1));
        for (String missing : new String[] {folder + "/missing", "", "\0", null}) {
            assertNull(ResourceAccessWrapper.getAssetManagerFromApkPath(null, missing));
            assertEquals("", resources.validateAssetPath(missing));
            assertFalse(resources.assetPathContainsAssetFile(missing, "a"));
            assertFalse(resources.updateResourcesFromPackageName(missing));
            assertEquals(0, resources.getResourceIdentifier("title", "string", missing));
        }
    }

    @Test
    void looksStringsUpInTheCurrentPackage() throws IOException {
        ResourceAccessWrapper resources = new ResourceAccessWrapper(null);
        resources.validateAssetPath(makePackage("com.example.apk", "values/strings.xml",
            "<resources><string name='first'>One</string><string name='title'>Été &amp; more</string></resources>"));

        assertTrue(resources.updateResourcesFromPackageName("com.example"));
        assertEquals("Été & more", resources.getResourceString(resources.getResourceIdentifier("title", "string", "com.example")));
        assertEquals(0, resources.getResourceIdentifier("other", "string", "com.example"));
    }

    @Test
    void stringsCannotPullInOtherFiles() throws IOException {
        Path secret = Files.writeString(folder.resolve("secret"), "password");
        ResourceAccessWrapper resources = new ResourceAccessWrapper(null);
        resources.validateAssetPath(makePackage("thief", "values/strings.xml",
            "<!DOCTYPE r [<!ENTITY e SYSTEM '" + secret.toUri() + "'>]><resources><string name='a'>&e;</string></resources>"));

        assertTrue(resources.updateResourcesFromPackageName("thief"));
        assertNull(resources.getResourceString(1));
    }
}
