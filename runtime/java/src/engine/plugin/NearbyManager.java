package engine.plugin;

import java.util.Map;
import java.util.Timer;
import java.util.TimerTask;

import engine.desktop.Device;

/**
 * Simulates messages between nearby devices. Here these are the other running games of the same user. If "denied" is
 * configured as the answer of publish or subscribe, the connection is refused. The fields are used only on the device's
 * thread.
 */
public final class NearbyManager {
    private static final long LOOK_EVERY_MS = 250;

    private final String name = getClass().getName();
    private Map<String, String> heard = Map.of();
    private boolean connected;
    private Timer looking;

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
        connect(Device.asked(text), () -> {
            NearbyTexts.publish(text);
            nativeOnPublishSuccess(name);
        });
    }

    public void subscribe() {
        connect(Device.asked(), () -> {
            nativeOnSubcribeSuccess(name);
            if (looking == null) startLooking();
        });
    }

    private void connect(Device.Answer answer, Runnable then) {
        Device.later(() -> {
            if (answer.or("").equals("denied") || !NearbyTexts.canTravel()) {
                nativeOnNearbyConnectDenied(name);
                return;
            }
            if (!connected) nativeOnNearbyConnectSuccess(name);
            connected = true;
            then.run();
        });
    }

    public void stopPublish() {
        Device.asked();
        Device.later(() -> {
            NearbyTexts.withdraw();
            nativeOnStopPublishSuccess(name);
        });
    }

    public void stopSubscribe() {
        Device.asked();
        Device.later(() -> {
            stopLooking();
            nativeOnStopSubscribeSuccess(name);
        });
    }

    public void stopConnection() {
        Device.asked();
        Device.later(() -> {
            NearbyTexts.withdraw();
            stopLooking();
            connected = false;
            nativeOnStopConnectionSuccess(name);
        });
    }

    private void startLooking() {
        looking = new Timer("nearby", true);
        looking.schedule(new TimerTask() {
            @Override
            public void run() {
                Device.later(NearbyManager.this::look);
            }
        }, 0, LOOK_EVERY_MS);
    }

    private void stopLooking() {
        if (looking != null) looking.cancel();
        looking = null;
        heard = Map.of();
    }

    private void look() {
        if (looking == null) return;
        Map<String, String> before = heard;
        heard = NearbyTexts.ofOthers();
        before.forEach((game, text) -> {
            if (!text.equals(heard.get(game))) nativeOnPublisherLost(name, "", "", text);
        });
        heard.forEach((game, text) -> {
            if (!text.equals(before.get(game))) nativeOnSubscribeResult(name, "", "", text);
        });
    }
}
