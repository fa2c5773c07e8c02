package engine.desktop;

/** What the program and its stand-ins need of the engine. */
public final class Engine {
    private Engine() {}

    /** Runs the game on the calling thread, until it ends. */
    public static native void run();

    /** In a later frame. */
    public static native void end();

    /** In a later frame. */
    public static native void copyToClipboard(String text);

    /** The folder for all that is kept. */
    public static native String dataFolder();

    /** Writes a line to the device's log. */
    public static native void log(String line);
}
