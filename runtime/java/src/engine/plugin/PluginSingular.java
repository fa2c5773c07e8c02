package engine.plugin;

import java.util.Hashtable;

import engine.desktop.Device;

/** Simulates a service that records from where players come. It reports no results. */
public final class PluginSingular {
    public int kind() {
        return 2;
    }

    public void init(String key, String secret, String deviceId) {
        Device.recordCall(key, secret, deviceId);
    }

    public void trackEvent(String name, Hashtable<String, String> parameters) {
        Device.recordCall(name, parameters);
    }

    public void registerForUninstallTracking(String pushToken) {
        Device.recordCall(pushToken);
    }
}
