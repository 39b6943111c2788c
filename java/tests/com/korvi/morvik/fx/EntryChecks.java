package com.korvi.morvik.fx;

import static org.junit.jupiter.api.Assertions.assertEquals;

import com.korvi.testing.Build;
import java.lang.reflect.Array;
import java.lang.reflect.InvocationTargetException;
import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.util.Arrays;
import java.util.Set;
import java.util.TreeSet;
import org.junit.jupiter.api.Test;

/** The Java half of tilanofx/src/jni/tests/EntryTest.cpp. */
final class EntryChecks {
    /** They leave nothing with the host, or do something only with an object that another has made. */
    private static final Set<String> OTHERS = Set.of(
            "FxBase.getBuildVersion",
            "FxBase.getMajorVersion",
            "FxBase.getMinorVersion",
            "FxControlsAnimation.createAnimation",
            "FxHost.TrimMemory",
            "FxImageManager.getHashSize",
            "FxSceneContainer.batchMoveScenes",
            "FxSceneContainer.batchRemoveScenes",
            "FxSceneContainer.batchSetScenes",
            "FxTimelineAnimation.createAnimation",
            "FxViewObject.captureBackBuffer",
            "FxViewObject.perfReportsEnabled",
            "FxViewObject.setPackageResourcePath",
            "FxViewObject.shutdownLivePreviewHost",
            "FxViewObject.writePerfReport",
            "NativeId.closeNativeWeakId",
            "NativeId.disposeNativeWeakId",
            "NativeId.treeDisposeNativeWeakId",
            "NativeReference.addReference",
            "NativeReference.removeReference",
            "NativeWeakId.disposeAllNativeWeakId",
            "NativeWeakId.isNativeWeakIdInvalid",
            "SurfaceTexture.nativeOnFrameAvailable");

    /** Ends the host, and says whether the end of the highlight engine would have done so. */
    private static native boolean endHost();

    /** With zeros and nulls. */
    private static void call(Method method) throws IllegalAccessException {
        Object[] arguments = Arrays.stream(method.getParameterTypes())
                .map(type -> Array.get(Array.newInstance(type, 1), 0))
                .toArray();
        method.setAccessible(true);
        try {
            method.invoke(null, arguments);
        } catch (InvocationTargetException refused) {
            // It has come as far as an application does.
        }
    }

    @Test
    void everyWayIntoTheSceneLayerKeepsTheHost() throws Exception {
        Set<String> others = new TreeSet<>();
        for (Class<?> type : Build.classes("com.korvi.morvik.fx.")) {
            for (Method method : type.getDeclaredMethods()) {
                int modifiers = method.getModifiers();
                if (Modifier.isNative(modifiers) && Modifier.isStatic(modifiers) && type != FxPerfLog.class) {
                    call(method);
                    if (endHost()) {
                        others.add(type.getSimpleName() + "." + method.getName());
                    }
                }
            }
        }
        assertEquals(new TreeSet<>(OTHERS), others);
    }
}
