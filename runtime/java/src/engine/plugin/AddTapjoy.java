package engine.plugin;

import engine.desktop.Device;
import engine.desktop.PracticeServer;

/** Simulates the offer wall. Each offer is completed as soon as it is shown, and the practice server pays for it. */
public final class AddTapjoy extends AdsPlugin {
    public void setParams(String key, String placement, String unused) {
        PracticeServer.setKey(key);
        report(Device.recordCall(key, placement, unused).orDefault(CONNECTED));
    }

    public void setUserId(String id) {
        Device.recordCall(id);
        PracticeServer.setUser(id);
    }

    public void loadOfferWithPlacementId(String placement) {
        report(Device.recordCall(placement).orDefault(READY));
    }

    public void showOfferWithPlacementId(String placement) {
        String results = Device.recordCall(placement).orDefault(SHOWN + "\n" + ENDED);
        if (firstCodeIs(SHOWN, results)) PracticeServer.notifyOfferCompleted(placement);
        report(results);
    }
}
