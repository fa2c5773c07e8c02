package engine.plugin;

import java.util.HashSet;
import java.util.Set;

import engine.desktop.Device;

/** Simulates rewarded videos. Each loaded video can be shown once, and earns a reward of 10. */
public final class AdsAdmob extends AdsPlugin {
    private final Set<String> loaded = new HashSet<>();

    public void loadVideoAd(String appId, String unitId) {
        String results = Device.recordCall(appId, unitId).orDefault(READY);
        if (firstCodeIs(READY, results)) loaded.add(unitId);
        report(results);
    }

    public boolean isAdLoaded(String unitId) {
        return Device.recordCall(unitId).orDefault(loaded.contains(unitId));
    }

    public void showVideoAd(String unitId) {
        String defaultResults = loaded.remove(unitId) ? String.join("\n", SHOWN, REWARDED + " 10", ENDED) : ERROR;
        report(Device.recordCall(unitId).orDefault(defaultResults));
    }
}
