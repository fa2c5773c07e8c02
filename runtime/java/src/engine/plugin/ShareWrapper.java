package engine.plugin;

/** Where plug-ins for sharing report. */
public final class ShareWrapper {
    private ShareWrapper() {}

    public static native void nativeOnShareResult(String plugin, int code, String message);
}
