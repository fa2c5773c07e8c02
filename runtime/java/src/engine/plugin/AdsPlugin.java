package engine.plugin;

abstract class AdsPlugin extends Plugin {
    static final String READY = "0";
    static final String SHOWN = "1";
    static final String ENDED = "2";
    static final String ERROR = "6";
    static final String CONNECTED = "7";
    static final String REWARDED = "9";

    AdsPlugin() {
        super(1, AdsWrapper::nativeOnAdsResult);
    }
}
