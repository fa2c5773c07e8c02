package engine.plugin;

/** Receives the results of ads plug-ins. `plugin` is the name of the plug-in's class. */
public final class AdsWrapper {
    private AdsWrapper() {}

    public static native void nativeOnAdsResult(String plugin, int code, String message);

    public static native void nativeOnQuobiAdsResult(String plugin, int adType, int code, String unitId,
            String message);
}
