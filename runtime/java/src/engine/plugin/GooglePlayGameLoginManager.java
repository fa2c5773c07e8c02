package engine.plugin;

import java.io.UncheckedIOException;
import java.util.Set;
import java.util.TreeSet;
import java.util.UUID;

import engine.desktop.Device;
import engine.desktop.Settings;
import org.json.JSONObject;

/**
 * Simulates the sign-in. The account is generated on the first use, and saved in the settings as the answers of
 * getUserId and getOAuthId.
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
        String results = Device.recordCall().orDefault(SIGNED_IN);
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
        return accountValue(Device.recordCall());
    }

    public String getOAuthId() {
        return accountValue(Device.recordCall());
    }

    private String accountValue(Device.Answer answer) {
        if (!isLogined()) return "";
        try {
            return answer.orSaved(() -> UUID.randomUUID().toString().replace("-", ""));
        } catch (UncheckedIOException diskIsFull) {
            return Settings.get(answer.method());  // The account exists at Google, even if it cannot be saved here.
        }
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
