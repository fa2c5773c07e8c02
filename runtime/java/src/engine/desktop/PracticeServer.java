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
 * what has happened. The practice server uses one of its own URLs as the key of the offer wall. With any other key,
 * nothing is sent.
 */
public final class PracticeServer {
    private static final Pattern LOCAL_URL = Pattern.compile("http://127\\.0\\.0\\.1:\\d+/\\w+");
    private static final int TIMEOUT_MS = 3000;

    private static volatile String serverUrl = "";
    private static volatile String userId = "";

    private PracticeServer() {}

    public static void setKey(String offerWallKey) {
        serverUrl = offerWallKey;
    }

    public static void setUser(String id) {
        userId = id;
    }

    public static void notifyOfferCompleted(String placement) {
        sendEvent("offer", "&placement=" + urlEncode(placement));
    }

    public static void notifyTextCopied() {
        sendEvent("copy", "");
    }

    private static void sendEvent(String event, String details) {
        String server = serverUrl;
        if (!LOCAL_URL.matcher(server).matches()) return;
        URI url = URI.create(server + "?event=" + event + "&user=" + urlEncode(userId) + details);
        Device.runLater(() -> sendRequest(url));
    }

    private static void sendRequest(URI url) {
        try {
            URLConnection connection = url.toURL().openConnection(Proxy.NO_PROXY);
            connection.setConnectTimeout(TIMEOUT_MS);
            connection.setReadTimeout(TIMEOUT_MS);
            connection.getInputStream().close();
        } catch (IOException failure) {
            Engine.log("The practice server was not told: " + failure);
        }
    }

    private static String urlEncode(String text) {
        return URLEncoder.encode(text, StandardCharsets.UTF_8);
    }
}
