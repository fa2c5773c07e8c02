package engine.desktop;

/** What the program and its stand-ins need of the engine. All but the first and the last happen in a later frame. */
public final class Engine {
    private Engine() {}

    /** Runs the game on the calling thread, until it ends. */
    public static native void run();

    public static native void end();

    public static native void copyToClipboard(String text);

    /** Writes a line to the device's log. */
    public static native void log(String line);
}
