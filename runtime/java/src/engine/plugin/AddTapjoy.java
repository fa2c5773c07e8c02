package engine.plugin;

import engine.desktop.Device;

/** The offer wall. An offer is closed as soon as it is shown. */
public final class AddTapjoy extends AdsPlugin {
    public void setParams(String key, String placement, String unused) {
        report(Device.asked(key, placement, unused).or(CONNECTED));
    }

    public void setUserId(String id) {
        Device.asked(id);
    }

    public void loadOfferWithPlacementId(String placement) {
        report(Device.asked(placement).or(READY));
    }

    public void showOfferWithPlacementId(String placement) {
        report(Device.asked(placement).or(SHOWN + "\n" + ENDED));
    }
}
