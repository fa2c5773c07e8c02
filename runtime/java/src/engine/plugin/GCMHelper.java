package engine.plugin;

import engine.desktop.Device;

/** Simulates push messages. By default there is no token, because the game would register it with its server. */
public final class GCMHelper {
    private GCMHelper() {}

    public static native void onPushTokenReceived(String token);

    public static void getPushToken() {
        String token = Device.recordCall().orDefault("");
        if (!token.isEmpty()) Device.runLater(() -> onPushTokenReceived(token));
    }
}
