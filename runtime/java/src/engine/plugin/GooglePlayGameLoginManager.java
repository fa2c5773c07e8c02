package engine.plugin;

import java.io.UncheckedIOException;
import java.util.Set;
import java.util.TreeSet;
import java.util.UUID;

import engine.desktop.Device;
import engine.desktop.Settings;
import org.json.JSONObject;

/**
 * Simulates the sign-in. The account is generated on the first use, and saved in the settings as the answer of
 * getUserId. Each sign-in generates a new token. A real phone must not return an old token either, because Google's
 * tokens expire after an hour.
 */
public final class GooglePlayGameLoginManager extends Plugin {
    private static final String SIGNED_IN = "0";
    private static final String SIGNED_OUT = "2";
    private static final String ACHIEVEMENTS = "15";
    private static final String NO_ACHIEVEMENTS = "16";

    private final Set<String> unlocked = new TreeSet<>();
    private volatile boolean signedIn;
    private volatile String token = "";

    public GooglePlayGameLoginManager() {
        super(5, UserWrapper::nativeOnActionResult);
    }

    public void login() {
        String results = Device.recordCall().orDefault(SIGNED_IN);
        token = generateId();
        signedIn = firstCodeIs(SIGNED_IN, results);
        report(results);
    }

    public void logout() {
        signedIn = false;
        report(Device.recordCall().orDefault(SIGNED_OUT));
    }

    public boolean isLogined() {
        return Device.recordCall().orDefault(signedIn);
    }

    public String getUserId() {
        Device.Answer answer = Device.recordCall();
        if (!isLogined()) return "";
        try {
            return answer.orSaved(GooglePlayGameLoginManager::generateId);
        } catch (UncheckedIOException diskIsFull) {
            return Settings.get(answer.method());  // The account exists at Google, even if it cannot be saved here.
        }
    }

    public String getOAuthId() {
        Device.Answer answer = Device.recordCall();
        return isLogined() ? answer.orDefault(token) : "";
    }

    private static String generateId() {
        return UUID.randomUUID().toString().replace("-", "");
    }

    public void unlockAnAchievement(String id) {
        Device.recordCall(id);
        if (signedIn) unlocked.add(id);
    }

    public void loadAllAchievements() {
        JSONObject achievements = new JSONObject();
        for (String id : unlocked) achievements.put(id, "true");
        report(Device.recordCall().orDefault(signedIn ? ACHIEVEMENTS + " " + achievements : NO_ACHIEVEMENTS));
    }
}
