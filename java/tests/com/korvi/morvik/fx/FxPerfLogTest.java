package com.korvi.morvik.fx;

import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertFalse;
import static org.junit.jupiter.api.Assertions.assertTrue;

import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import org.junit.jupiter.api.AfterEach;
import org.junit.jupiter.api.BeforeAll;
import org.junit.jupiter.api.Test;
import org.junit.jupiter.api.io.TempDir;

/** In a JVM of its own, because the library looks for the switch of its reports only once. */
final class FxPerfLogTest {
    private static final Path DATA = Path.of(System.getenv("MORVIK_DEVICE_ROOT"), "data");

    private final FxViewObject view = FxViewObject.create(null);

    @TempDir
    Path folder;

    @BeforeAll
    static void enableReports() throws IOException {
        Files.createDirectories(DATA);
        Files.writeString(DATA.resolve("enable-reports.xml"), "");
    }

    @AfterEach
    void close() {
        view.close();
    }

    private void runUntilFrame(int frame) {
        while (FxPerfLog.getFrame() < frame) {
            view.getChildCount(); // takes a pass of the render thread
        }
    }

    @Test
    void aLogStartsAndStopsAtItsFrames() {
        String log = folder.resolve("frames.txt").toString();
        int first = FxPerfLog.getFrame() + 100;
        assertTrue(FxPerfLog.setLoggingFile(log));
        FxPerfLog.startLoggingAtFrame(first);
        FxPerfLog.stopLoggingAtFrame(first + 3); // the frame after it is the last
        runUntilFrame(first + 10);

        assertEquals(first + 2, averageOf(log, "Frame #", () -> {}));
        assertFalse(FxPerfLog.dumpLog(log));
    }

    @Test
    void timesThatHavePassedLogOneFrame() throws IOException {
        Path log = folder.resolve("times.txt");
        assertTrue(FxPerfLog.setLoggingFile(log.toString()));
        FxPerfLog.stopLoggingAtTime(0);
        FxPerfLog.startLoggingAtTime(0);
        runUntilFrame(FxPerfLog.getFrame() + 10);

        assertEquals(2, Files.readAllLines(log).size(), "the titles and one frame");
    }

    @Test
    void aSummaryTakesTheChosenFramesOnly() throws IOException {
        String text = "Frame #\tTime\tDraws\n1\t0.5\t10\n2\t1.0\t20\n3\t1.5\t60\n";
        String log = Files.writeString(folder.resolve("draws.txt"), text).toString();

        assertEquals(15, averageOf(log, "Draws", () -> FxPerfLog.includeOnlyFrames(1, 2)));
        assertEquals(40, averageOf(log, "Draws", () -> FxPerfLog.includeOnlyTime(0.75, 2)));
    }

    private static double averageOf(String log, String column, Runnable chooseFrames) {
        assertTrue(FxPerfLog.openFileForSummary(log));
        chooseFrames.run();
        FxPerfLog.processAllColumns();
        FxPerfLog.process();
        return FxPerfLog.getAverage(column);
    }

    @Test
    void reportsGoToTheirFolder() throws IOException {
        runUntilFrame(1);
        assertTrue(FxPerfLog.perfReportsEnabled() && FxViewObject.perfReportsEnabled());
        assertTrue(FxPerfLog.writePerfReport("log.xml") && FxViewObject.writePerfReport("view.xml"));

        for (String name : new String[] {"log.xml", "view.xml"}) {
            Path report = DATA.resolve("perf_reports").resolve(name);
            assertTrue(Files.readString(report).startsWith("<perfRun "));
            Files.delete(report);
        }
    }
}
