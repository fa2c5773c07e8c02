package com.quobi.DeviceHelper;

public final class NetworkChangedReceiver {
    private NetworkChangedReceiver() {}

    public static native void reachabilityCallback(boolean reachable);
}
