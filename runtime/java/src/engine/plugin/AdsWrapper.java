package engine.plugin;

/** Where plug-ins for ads report. A plug-in names itself by its class. */
public final class AdsWrapper {
    private AdsWrapper() {}

    public static native void nativeOnAdsResult(String plugin, int code, String message);

    public static native void nativeOnQuobiAdsResult(String plugin, int adType, int code, String unitId,
            String message);
}
