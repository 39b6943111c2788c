package com.korvi.testing;

import static org.junit.platform.engine.discovery.DiscoverySelectors.selectClass;
import static org.junit.platform.engine.discovery.DiscoverySelectors.selectMethod;

import java.io.PrintWriter;
import java.io.StringWriter;
import java.lang.reflect.InvocationTargetException;
import java.lang.reflect.Method;
import java.util.Arrays;
import org.junit.platform.launcher.core.LauncherDiscoveryRequestBuilder;
import org.junit.platform.launcher.core.LauncherFactory;
import org.junit.platform.launcher.listeners.SummaryGeneratingListener;

/** Runs Java code for the C++ tests (testing/java/Jvm.h). Each method answers with null, or with what went wrong. */
final class Runner {
    private Runner() {}

    /** Takes a class name, the name of a static method, and that method's arguments. */
    static String callStatic(String[] words) {
        Object[] arguments = Arrays.copyOfRange(words, 2, words.length);
        Class<?>[] types = new Class<?>[arguments.length];
        Arrays.fill(types, String.class);
        try {
            Method method = Class.forName(words[0]).getDeclaredMethod(words[1], types);
            method.setAccessible(true);
            method.invoke(null, arguments);
            return null;
        } catch (InvocationTargetException e) {
            return stackTrace(e.getCause());
        } catch (ReflectiveOperationException | LinkageError e) {
            return stackTrace(e);
        }
    }

    /** Takes a class name and the name of a test method, which is empty for all of them. */
    static String runJUnit(String[] words) {
        var selector = words[1].isEmpty() ? selectClass(words[0]) : selectMethod(words[0], words[1]);
        var listener = new SummaryGeneratingListener();
        LauncherFactory.create().execute(LauncherDiscoveryRequestBuilder.request().selectors(selector).build(), listener);

        var summary = listener.getSummary();
        if (summary.getTotalFailureCount() > 0) {
            var text = new StringWriter();
            summary.printFailuresTo(new PrintWriter(text));
            return text.toString();
        }
        return summary.getTestsSucceededCount() > 0 ? null : "No test ran in " + words[0];
    }

    private static String stackTrace(Throwable failure) {
        var text = new StringWriter();
        failure.printStackTrace(new PrintWriter(text));
        return text.toString();
    }
}
