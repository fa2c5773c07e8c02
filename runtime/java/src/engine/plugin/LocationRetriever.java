package engine.plugin;

import engine.desktop.Device;

/** Simulates a device that cannot find its location. */
public final class LocationRetriever {
    public static native void nativeOnLocationUpdated(String plugin, boolean success, String latitude,
            String longitude);

    public int kind() {
        return 8;
    }

    public void getLocation() {
        Device.recordCall();
        Device.runLater(() -> nativeOnLocationUpdated(getClass().getName(), false, "0.0", "0.0"));
    }
}
