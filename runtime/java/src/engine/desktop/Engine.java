package engine.desktop;

/** What the program and its stand-ins need of the engine. */
public final class Engine {
    private Engine() {}

    /** Runs the game on the calling thread, until it ends. False when it could not begin. */
    public static native boolean run();

    /** Ends the game as closing its window does. */
    public static native void close();

    /** Ends the process at once. An ordinary exit would take down what the threads of a running game still read. */
    public static native void abandon();

    /** In a later frame. */
    public static native void end();

    /** In a later frame. */
    public static native void copyToClipboard(String text);

    /** In a later frame. */
    public static native void openLink(String address);

    /** In a later frame. The first video then begins sooner. */
    public static native void prepareVideo();

    /** In a later frame. Its end is told to the plug-in's "videoEnded". */
    public static native void playVideo(String plugin, String path);

    /** In a later frame. */
    public static native void stopVideo();

    /** Empty when there is no such file. */
    public static native String readShippedFile(String name);

    /** The folder for all that is kept; ends in "/". */
    public static native String dataFolder();

    /** Writes a line to the device's log. */
    public static native void log(String line);
}
