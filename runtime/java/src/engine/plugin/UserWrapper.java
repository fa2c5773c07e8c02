package engine.plugin;

/** Where plug-ins for signing in report. */
public final class UserWrapper {
    private UserWrapper() {}

    public static native void nativeOnActionResult(String plugin, int code, String message);
}
