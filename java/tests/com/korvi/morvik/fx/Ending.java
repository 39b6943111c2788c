package com.korvi.morvik.fx;

/** A program that starts the host, keeps its render thread busy, and ends in the way that its argument names. */
final class Ending {
    private static final int EXIT_CODE = 3;

    private Ending() {}

    public static void main(String[] arguments) {
        FxRunAsync.Execute(() -> null).join();
        Thread nagger = new Thread(() -> {
            while (true) {
                FxHost.TrimMemory();
                FxRunAsync.Execute(() -> null).join();
            }
        });
        nagger.setDaemon(true);
        nagger.start();
        end(arguments[0]);
    }

    static void end(String way) {
        switch (way) {
            case "exit" -> System.exit(EXIT_CODE);
            case "exit in a callback" -> FxRunAsync.Execute(() -> {
                        System.exit(EXIT_CODE);
                        return null;
                    })
                    .join();
            case "throw" -> throw new IllegalStateException("on purpose");
            default -> {}
        }
    }
}
