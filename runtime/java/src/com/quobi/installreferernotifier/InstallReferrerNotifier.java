package com.quobi.installreferernotifier;

import engine.desktop.Device;

/** On a phone, this class reports installs and logins to the install service. Here the calls are only recorded. */
public final class InstallReferrerNotifier {
    private InstallReferrerNotifier() {}

    public static void notifyInstall(String source, String unused, String version) {
        Device.recordCall(source, unused, version);
    }

    public static void notifyLogin(String source, String userId, String token, String loginType,
            String unused, String version, String referral) {
        Device.recordCall(source, userId, token, loginType, unused, version, referral);
    }
}
