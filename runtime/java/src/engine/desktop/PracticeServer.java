package engine.desktop;

import java.io.IOException;
import java.net.Proxy;
import java.net.URI;
import java.net.URLConnection;
import java.net.URLEncoder;
import java.nio.charset.StandardCharsets;
import java.util.regex.Pattern;

/**
 * Notifies the practice server of events in the simulated SDKs. These have no screens, so the server shows the player
 * what has happened. A real offer wall notifies the game's server in the same way: its key identifies the server, and
 * the user id identifies the player. The practice server uses its own URL as the key. With any other key, nothing is
 * sent.
 */
public final class PracticeServer {
    private static final Pattern ON_THIS_MACHINE = Pattern.compile("http://127\\.0\\.0\\.1:\\d+/\\w+");
    private static final int PATIENCE_MS = 3000;

    private static volatile String key = "";
    private static volatile String user = "";

    private PracticeServer() {}

    public static void setKey(String offerWallKey) {
        key = offerWallKey;
    }

    public static void setUser(String id) {
        user = id;
    }

    public static void tellOfOffer(String placement) {
        tell("offer", "&placement=" + escaped(placement));
    }

    public static void tellOfCopy() {
        tell("copy", "");
    }

    private static void tell(String event, String details) {
        String server = key;
        if (!ON_THIS_MACHINE.matcher(server).matches()) return;
        URI address = URI.create(server + "?event=" + event + "&user=" + escaped(user) + details);
        Device.later(() -> visit(address));
    }

    private static void visit(URI address) {
        try {
            URLConnection connection = address.toURL().openConnection(Proxy.NO_PROXY);
            connection.setConnectTimeout(PATIENCE_MS);
            connection.setReadTimeout(PATIENCE_MS);
            connection.getInputStream().close();
        } catch (IOException failure) {
            Engine.log("The practice server was not told: " + failure);
        }
    }

    private static String escaped(String text) {
        return URLEncoder.encode(text, StandardCharsets.UTF_8);
    }
}
