package engine.plugin;

import engine.desktop.Device;
import engine.desktop.PracticeServer;

/** The offer wall. An offer is done and closed as soon as it is shown; the practice server pays for it. */
public final class AddTapjoy extends AdsPlugin {
    public void setParams(String key, String placement, String unused) {
        PracticeServer.setKey(key);
        report(Device.asked(key, placement, unused).or(CONNECTED));
    }

    public void setUserId(String id) {
        Device.asked(id);
        PracticeServer.setUser(id);
    }

    public void loadOfferWithPlacementId(String placement) {
        report(Device.asked(placement).or(READY));
    }

    public void showOfferWithPlacementId(String placement) {
        String results = Device.asked(placement).or(SHOWN + "\n" + ENDED);
        if (beginsWith(SHOWN, results)) PracticeServer.tellOfOffer(placement);
        report(results);
    }
}
