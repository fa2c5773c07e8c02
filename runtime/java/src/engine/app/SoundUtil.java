package engine.app;

import engine.desktop.Device;

public final class SoundUtil {
    private SoundUtil() {}

    public static void vibrate() {
        Device.recordCall();
    }
}
