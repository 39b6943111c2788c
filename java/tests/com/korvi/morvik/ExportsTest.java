package com.korvi.morvik;

import static java.util.stream.Collectors.joining;
import static org.junit.jupiter.api.Assertions.assertEquals;

import com.korvi.testing.Build;
import java.io.IOException;
import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.Set;
import java.util.TreeSet;
import org.junit.jupiter.api.Test;

/** The JVM looks a native up only when it is first called, so a misspelt one would wait for a user to find it. */
final class ExportsTest {
    private static final Path LIBRARIES = Build.folder().resolve("lib");
    private static final String SECOND_NAME_OF_MOVE_SCENE =
            "Java_com_korvi_morvik_fx_controls_moveSceneContainer_setScene";
    private static final String ENTRY_POINTS = "Initialize|IsInitialized|CreateDevice|(Begin|End)Frame|Shutdown(Threads)?"
            + "|(Load|Reload|Save)Timeline|(Load|Save|Clear)Libraries";

    @Test
    void theJarDeclaresTheNativesThatTheLibrariesExport() throws Exception {
        Set<String> exported = exportsOf("libzarvojni.so");
        exported.addAll(exportsOf("libmorvikplatform.so"));
        exported.removeIf(name -> !name.startsWith("Java_"));
        List<String> declared = declaredNatives();

        assertEquals(List.of(), declared.stream().filter(name -> !exported.contains(name)).toList(), "not exported");
        exported.removeAll(declared);
        assertEquals(Set.of(SECOND_NAME_OF_MOVE_SCENE), exported, "not declared");
    }

    @Test
    void theLibraryKeepsItsInsideToItself() throws Exception {
        Set<String> exported = exportsOf("libzarvojni.so");
        exported.removeIf(name -> name.matches("JNI_OnLoad|Java_.*|(Get|Is)\\w+Version\\w*")
                || name.matches("_Z(T[ISV])?NK?(8zarvoapi|6morvik(?!6tilano|2fx|5zarvo)).*")
                || name.matches("_ZNK?6morvik6tilano(12MemoryTracer|16getMediaItemType).*")
                || name.matches("_Z(T[ISV])?NK?6morvik6tilano14IHostInterface.*")
                || name.matches("_ZN6morvik6tilano(8Graphics)?\\d+(" + ENTRY_POINTS + ")E.*"));

        Set<String> forThePlugIn = Set.of(
                "_ZN6morvik2fx6FxHost7GetHostEb",
                "_ZN6morvik2fx6FxHost18SetHighlightedNodeEPKNS_6tilano4NodeE");
        assertEquals(forThePlugIn, exported);
    }

    // Mangled, because a template's plain name begins with its result type.
    private static Set<String> exportsOf(String library) throws IOException, InterruptedException {
        String path = LIBRARIES.resolve(library).toString();
        Process nm = new ProcessBuilder("nm", "--dynamic", "--defined-only", "--just-symbols", path).start();
        Set<String> names = new TreeSet<>(nm.inputReader().lines().toList());
        assertEquals(0, nm.waitFor());
        return names;
    }

    private static List<String> declaredNatives() throws IOException, ClassNotFoundException {
        List<String> names = new ArrayList<>();
        for (Class<?> type : Build.classes("")) {
            names.addAll(nativesOf(type));
        }
        return names;
    }

    private static List<String> nativesOf(Class<?> type) {
        List<Method> natives = Arrays.stream(type.getDeclaredMethods())
                .filter(method -> Modifier.isNative(method.getModifiers()))
                .toList();
        List<String> names = new ArrayList<>();
        for (Method method : natives) {
            String name = "Java_" + mangled(type.getName() + "." + method.getName());
            boolean overloaded = natives.stream().filter(other -> other.getName().equals(method.getName())).count() > 1;
            names.add(overloaded ? name + "__" + mangled(parametersOf(method)) : name);
        }
        return names;
    }

    private static String parametersOf(Method method) {
        return Arrays.stream(method.getParameterTypes()).map(Class::descriptorString).collect(joining());
    }

    private static String mangled(String name) {
        return name.replace("_", "_1").replace(";", "_2").replace("[", "_3").replace("$", "_00024").replaceAll("[./]", "_");
    }
}
