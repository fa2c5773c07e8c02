package engine.plugin;

import engine.desktop.Device;
import engine.desktop.PracticeServer;

/** Simulates the offer wall. Each offer is completed as soon as it is shown, and the practice server pays for it. */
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
