package engine.plugin;

import engine.desktop.Device;

/** Native ads. There are none unless an answer brings one, as "0" with the ad's JSON. */
public final class AdsFacebook extends AdsPlugin {
    public void getNativeAdsParams(String placement) {
        report(Device.asked(placement).or(ERROR + " no ad"));
    }

    public void logImpression(String adTag) {
        Device.asked(adTag);
    }

    public void handleclick(String adTag) {
        Device.asked(adTag);
    }
}
