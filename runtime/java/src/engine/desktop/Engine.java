package engine.desktop;

/** The functions of the engine that the Java program and its simulated SDKs call. */
public final class Engine {
    private Engine() {}

    /** Runs the game on the calling thread until the game ends. Returns false if it could not be started. */
    public static native boolean run();

    /** Ends the game in the same way as closing its window. */
    public static native void close();

    /**
     * Ends the process immediately. A normal exit would destroy objects that the threads of a running game still use.
     */
    public static native void abandon();

    /** Ends the game in a later frame. */
    public static native void end();

    /** Copies the text in a later frame. */
    public static native void copyToClipboard(String text);

    /** Opens the link in a later frame. */
    public static native void openLink(String address);

    /** Starts the video player's process in a later frame, so that the first video begins sooner. */
    public static native void prepareVideo();

    /** Plays the video in a later frame. When it ends, fails or is stopped, the plug-in's "videoEnded" is called. */
    public static native void playVideo(String plugin, String path);

    /** Stops the video in a later frame. */
    public static native void stopVideo();

    /** Returns the content of a file from the game's assets, or an empty text if there is no such file. */
    public static native String readShippedFile(String name);

    /** Returns the path of the folder for all saved data. It ends with "/". */
    public static native String dataFolder();

    /** Writes a line to the device log. */
    public static native void log(String line);
}
