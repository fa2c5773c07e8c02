package engine.app;

import java.net.URISyntaxException;
import java.nio.file.Path;

import com.quobi.DeviceHelper.Helper;
import engine.desktop.Device;
import engine.desktop.Engine;

/** The program: loads the game's library, which lies beside the jar, and runs it. */
public final class AppActivity {
    static {
        System.load(library().toString());
    }

    private AppActivity() {}

    private static Path library() {
        try {
            Path jar = Path.of(AppActivity.class.getProtectionDomain().getCodeSource().getLocation().toURI());
            return jar.resolveSibling(System.mapLibraryName("game"));
        } catch (URISyntaxException impossible) {
            throw new IllegalStateException(impossible);
        }
    }

    public static native void HandlerCallback();

    /** Plays; a link to open at the start may be given. */
    public static void main(String[] links) {
        start(links);
        Engine.run();
    }

    /** All that comes before the first frame. */
    public static void start(String[] links) {
        Device.ifExported(AppActivity::HandlerCallback);
        Device.reportNetwork();
        for (String link : links) Device.later(() -> Helper.deepIntegratedMessageRecieved(Helper.readLink(link)));
    }

    public static String printCrashlyticsLog(String line) {
        return Device.asked(line).or("");
    }

    public static void closeApplication() {
        Device.asked();
        Engine.end();
    }
}
