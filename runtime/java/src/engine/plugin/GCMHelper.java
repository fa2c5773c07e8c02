package engine.plugin;

import engine.desktop.Device;

/** Simulates push messages. It never generates a token, because the game would register the token with its server. */
public final class GCMHelper {
    private GCMHelper() {}

    public static native void onPushTokenReceived(String token);

    public static void getPushToken() {
        String token = Device.recordCall().orDefault("");
        if (!token.isEmpty()) Device.runLater(() -> onPushTokenReceived(token));
    }
}
