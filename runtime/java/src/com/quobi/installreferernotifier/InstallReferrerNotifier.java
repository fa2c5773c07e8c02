package com.quobi.installreferernotifier;

import engine.desktop.Device;

/** Reports installs and logins to the maker's service; here they are only noted. */
public final class InstallReferrerNotifier {
    private InstallReferrerNotifier() {}

    public static void notifyInstall(String source, String unused, String version) {
        Device.asked(source, unused, version);
    }

    public static void notifyLogin(String source, String userId, String token, String loginType,
            String unused, String version, String referral) {
        Device.asked(source, userId, token, loginType, unused, version, referral);
    }
}
