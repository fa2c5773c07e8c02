package com.quobi.DeviceHelper;

import engine.desktop.Device;

public final class QbLog {
    private QbLog() {}

    public static native String getLogFileName();

    public static native String getTimeStamp();

    public static void setFileWrite(boolean on) {
        Device.recordCall(on);
    }
}
