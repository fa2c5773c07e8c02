package engine.plugin;

import engine.desktop.Device;

/** Push messages. A token is never made up, since the game would register it with its server. */
public final class GCMHelper {
    private GCMHelper() {}

    public static native void onPushTokenReceived(String token);

    public static void getPushToken() {
        String token = Device.asked().or("");
        if (!token.isEmpty()) Device.later(() -> onPushTokenReceived(token));
    }
}
