package engine.plugin;

/** Where plug-ins for stores report. Code 0 is success. */
public final class IAPWrapper {
    private IAPWrapper() {}

    public static native void nativeOnPayResult(String plugin, int code, String message, String purchase,
            String signature);

    public static native void nativeOnQueryInventoryResult(String plugin, int code, String[] products);
}
