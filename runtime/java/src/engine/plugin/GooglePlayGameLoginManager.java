package engine.plugin;

import java.util.Set;
import java.util.TreeSet;

import engine.desktop.Device;
import org.json.JSONObject;

/** Signing in. The account is what the settings answer to getUserId and getOAuthId; without both there is none. */
public final class GooglePlayGameLoginManager extends Plugin {
    private static final String SIGNED_IN = "0";
    private static final String SIGN_IN_FAILED = "1";
    private static final String SIGNED_OUT = "2";
    private static final String ACHIEVEMENTS = "15";
    private static final String NO_ACHIEVEMENTS = "16";

    private final Set<String> unlocked = new TreeSet<>();
    private boolean signedIn;

    public GooglePlayGameLoginManager() {
        super(5, UserWrapper::nativeOnActionResult);
    }

    private static boolean hasAccount() {
        return Device.answerOf("GooglePlayGameLoginManager.getUserId") != null
                && Device.answerOf("GooglePlayGameLoginManager.getOAuthId") != null;
    }

    public void login() {
        String results = Device.asked().or(hasAccount() ? SIGNED_IN : SIGN_IN_FAILED);
        signedIn = beginsWith(SIGNED_IN, results);
        report(results);
    }

    public void logout() {
        signedIn = false;
        report(Device.asked().or(SIGNED_OUT));
    }

    public boolean isLogined() {
        return Device.asked().or(signedIn);
    }

    public String getUserId() {
        return Device.asked().or("");
    }

    public String getOAuthId() {
        return Device.asked().or("");
    }

    public void unlockAnAchievement(String id) {
        Device.asked(id);
        unlocked.add(id);
    }

    public void loadAllAchievements() {
        JSONObject achievements = new JSONObject();
        for (String id : unlocked) achievements.put(id, "true");
        report(Device.asked().or(hasAccount() ? ACHIEVEMENTS + " " + achievements : NO_ACHIEVEMENTS));
    }
}
