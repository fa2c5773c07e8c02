package engine.plugin;

/** Receives the results of store plug-ins. Code 0 means success. */
public final class IAPWrapper {
    private IAPWrapper() {}

    public static native void nativeOnPayResult(String plugin, int code, String message, String purchase,
            String signature);

    public static native void nativeOnQueryInventoryResult(String plugin, int code, String[] products);
}
