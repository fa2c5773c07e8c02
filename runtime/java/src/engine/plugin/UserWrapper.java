package engine.plugin;

/** Receives the results of plug-ins for signing in. */
public final class UserWrapper {
    private UserWrapper() {}

    public static native void nativeOnActionResult(String plugin, int code, String message);
}
