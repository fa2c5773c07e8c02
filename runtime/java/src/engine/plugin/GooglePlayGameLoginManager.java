package engine.plugin;

import java.util.Set;
import java.util.TreeSet;
import java.util.UUID;

import engine.desktop.Device;
import org.json.JSONObject;

/**
 * Simulates the sign-in. The account is generated on the first use and saved in the settings as getUserId and
 * getOAuthId.
 */
public final class GooglePlayGameLoginManager extends Plugin {
    private static final String SIGNED_IN = "0";
    private static final String SIGNED_OUT = "2";
    private static final String ACHIEVEMENTS = "15";
    private static final String NO_ACHIEVEMENTS = "16";

    private final Set<String> unlocked = new TreeSet<>();
    private volatile boolean signedIn;

    public GooglePlayGameLoginManager() {
        super(5, UserWrapper::nativeOnActionResult);
    }

    public void login() {
        String results = Device.asked().or(SIGNED_IN);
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
        return ofAccount(Device.asked());
    }

    public String getOAuthId() {
        return ofAccount(Device.asked());
    }

    private String ofAccount(Device.Answer answer) {
        return isLogined() ? answer.orKept(() -> UUID.randomUUID().toString().replace("-", "")) : "";
    }

    public void unlockAnAchievement(String id) {
        Device.asked(id);
        unlocked.add(id);
    }

    public void loadAllAchievements() {
        JSONObject achievements = new JSONObject();
        for (String id : unlocked) achievements.put(id, "true");
        report(Device.asked().or(signedIn ? ACHIEVEMENTS + " " + achievements : NO_ACHIEVEMENTS));
    }
}
