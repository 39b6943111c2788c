package com.korvi.morvik.fx;

import android.content.Context;
import android.content.res.AssetManager;
import android.content.res.Resources;
import java.util.HashMap;
import java.util.Map;

/**
 * The engine's way to the application's package and to others. A package is known by name once its path has been
 * validated; the application's own is known from the start. Any thread may call, and no method throws.
 */
public final class ResourceAccessWrapper {
    private final AssetManager mDefaultAssets;
    private final Map<String, AssetManager> mPackages = new HashMap<>(); // native code holds them only weakly
    private String mResourcesPackage;
    private Resources mResources;

    /** The context may be null. */
    public ResourceAccessWrapper(Context context) {
        mDefaultAssets = context == null ? null : context.getAssets();
        if (mDefaultAssets != null) {
            mPackages.put(context.getPackageName(), mDefaultAssets);
        }
    }

    /** Null when there is no package at the path. Every context sees the same packages, and it may be null. */
    public static AssetManager getAssetManagerFromApkPath(Context context, String path) {
        return AssetManager.openPackage(path);
    }

    /** Null without a context. */
    public AssetManager getDefaultAssetManager() {
        return mDefaultAssets;
    }

    /** The name of the package at the path; empty when there is none. */
    public synchronized String validateAssetPath(String path) {
        AssetManager assets = AssetManager.openPackage(path);
        if (assets == null) {
            return "";
        }
        AssetManager namesake = mPackages.get(assets.getPackageName());
        boolean nameIsTaken = namesake != null && !namesake.getFolder().equals(assets.getFolder());
        String name = nameIsTaken ? assets.getFolder() : assets.getPackageName();
        mPackages.putIfAbsent(name, assets);
        return name;
    }

    public boolean assetPathContainsAssetFile(String path, String assetName) {
        AssetManager assets = AssetManager.openPackage(path);
        return assets != null && assets.contains(assetName);
    }

    /** Null for an unknown package. */
    public synchronized AssetManager getAssetManagerFromProcessName(String packageName) {
        return mPackages.get(packageName);
    }

    /** Takes resources from that package from now on; false for an unknown one. */
    public synchronized boolean updateResourcesFromPackageName(String packageName) {
        AssetManager assets = mPackages.get(packageName);
        if (assets == null) {
            return false;
        }
        mResources = new Resources(assets);
        mResourcesPackage = packageName;
        return true;
    }

    /** 0 when there is no such resource, or the package is not the one that resources are taken from. */
    public synchronized int getResourceIdentifier(String name, String type, String packageName) {
        return mResources != null && mResourcesPackage.equals(packageName) ? mResources.getIdentifier(name, type) : 0;
    }

    /** Null for an unknown id. */
    public synchronized String getResourceString(int id) {
        return mResources == null ? null : mResources.getString(id);
    }
}
