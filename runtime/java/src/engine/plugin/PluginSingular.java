package engine.plugin;

import java.util.Hashtable;

import engine.desktop.Device;

/** Simulates a service that records from where players come. It reports no results. */
public final class PluginSingular {
    public int kind() {
        return 2;
    }

    public void init(String key, String secret, String deviceId) {
        Device.asked(key, secret, deviceId);
    }

    public void trackEvent(String name, Hashtable<String, String> parameters) {
        Device.asked(name, parameters);
    }

    public void registerForUninstallTracking(String pushToken) {
        Device.asked(pushToken);
    }
}
