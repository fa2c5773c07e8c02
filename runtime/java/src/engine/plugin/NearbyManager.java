package engine.plugin;

import java.util.Map;

import engine.desktop.Device;
import engine.desktop.PeriodicTask;

/**
 * Simulates messages between nearby devices. Here these are the other running games of the same user. If "denied" is
 * configured as the answer of publish or subscribe, the connection is refused. The fields are used only on the device's
 * thread.
 */
public final class NearbyManager {
    private static final long POLL_INTERVAL_MS = 250;

    private final String name = getClass().getName();
    private Map<String, String> receivedTexts = Map.of();
    private boolean connected;
    private PeriodicTask polling;

    public static native void nativeOnSubscribeResult(String plugin, String first, String second, String text);

    public static native void nativeOnPublisherLost(String plugin, String first, String second, String text);

    public static native void nativeOnNearbyConnectSuccess(String plugin);

    public static native void nativeOnNearbyConnectDenied(String plugin);

    public static native void nativeOnPublishSuccess(String plugin);

    public static native void nativeOnSubcribeSuccess(String plugin);

    public static native void nativeOnStopPublishSuccess(String plugin);

    public static native void nativeOnStopSubscribeSuccess(String plugin);

    public static native void nativeOnStopConnectionSuccess(String plugin);

    public int kind() {
        return 7;
    }

    public void publish(String text) {
        connect(Device.recordCall(text), () -> {
            if (NearbyTexts.publish(text)) {
                nativeOnPublishSuccess(name);
            } else {
                nativeOnNearbyConnectDenied(name);
            }
        });
    }

    public void subscribe() {
        connect(Device.recordCall(), () -> {
            nativeOnSubcribeSuccess(name);
            if (polling == null) {
                polling = PeriodicTask.start("nearby", POLL_INTERVAL_MS, () -> Device.runLater(this::poll));
            }
        });
    }

    private void connect(Device.Answer answer, Runnable action) {
        Device.runLater(() -> {
            if (answer.orDefault("").equals("denied") || !NearbyTexts.createFolder()) {
                nativeOnNearbyConnectDenied(name);
                return;
            }
            if (!connected) nativeOnNearbyConnectSuccess(name);
            connected = true;
            action.run();
        });
    }

    public void stopPublish() {
        Device.recordCall();
        Device.runLater(() -> {
            NearbyTexts.withdraw();
            nativeOnStopPublishSuccess(name);
        });
    }

    public void stopSubscribe() {
        Device.recordCall();
        Device.runLater(() -> {
            stopPolling();
            nativeOnStopSubscribeSuccess(name);
        });
    }

    public void stopConnection() {
        Device.recordCall();
        Device.runLater(() -> {
            NearbyTexts.withdraw();
            stopPolling();
            connected = false;
            nativeOnStopConnectionSuccess(name);
        });
    }

    private void stopPolling() {
        if (polling != null) polling.cancel();
        polling = null;
        receivedTexts = Map.of();
    }

    private void poll() {
        if (polling == null) return;
        Map<String, String> previousTexts = receivedTexts;
        receivedTexts = NearbyTexts.readOthers();
        previousTexts.forEach((game, text) -> {
            if (!text.equals(receivedTexts.get(game))) nativeOnPublisherLost(name, "", "", text);
        });
        receivedTexts.forEach((game, text) -> {
            if (!text.equals(previousTexts.get(game))) nativeOnSubscribeResult(name, "", "", text);
        });
    }
}
