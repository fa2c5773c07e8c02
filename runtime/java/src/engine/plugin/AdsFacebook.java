package engine.plugin;

import engine.desktop.Device;

/** Simulates native ads. There is an ad only if it is configured as an answer: "0", followed by the ad's JSON. */
public final class AdsFacebook extends AdsPlugin {
    public void getNativeAdsParams(String placement) {
        report(Device.recordCall(placement).orDefault(ERROR + " no ad"));
    }

    public void logImpression(String adTag) {
        Device.recordCall(adTag);
    }

    public void handleclick(String adTag) {
        Device.recordCall(adTag);
    }
}
