package engine.plugin;

/** Receives the results of plug-ins for sharing. */
public final class ShareWrapper {
    private ShareWrapper() {}

    public static native void nativeOnShareResult(String plugin, int code, String message);
}
