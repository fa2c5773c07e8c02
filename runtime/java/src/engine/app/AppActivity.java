package engine.app;

import java.io.IOException;
import java.net.URISyntaxException;
import java.nio.file.Path;
import java.util.concurrent.CountDownLatch;
import java.util.concurrent.TimeUnit;

import com.quobi.DeviceHelper.Helper;
import engine.desktop.Device;
import engine.desktop.Engine;
import engine.desktop.FolderLock;
import engine.desktop.Network;
import engine.desktop.RunningGame;

/** The main program. Loads the game's library from the folder of the jar file, and runs the game. */
public final class AppActivity {
    private static final int CLOSE_TIMEOUT_SECONDS = 5;

    static {
        System.load(library().toString());
    }

    private AppActivity() {}

    private static Path library() {
        try {
            Path jar = Path.of(AppActivity.class.getProtectionDomain().getCodeSource().getLocation().toURI());
            return jar.resolveSibling(System.mapLibraryName("game"));
        } catch (URISyntaxException exception) {
            throw new IllegalStateException(exception);
        }
    }

    public static native void HandlerCallback();

    /** Runs the game and opens the links. If another game uses the data folder, only sends the links to that game. */
    public static void main(String[] links) {
        if (!FolderLock.acquire()) System.exit(sendLinksToRunningGame(links) ? 0 : 1);
        CountDownLatch gameEnded = new CountDownLatch(1);
        Runtime.getRuntime().addShutdownHook(new Thread(() -> closeAndWait(gameEnded)));
        start(links);
        RunningGame.receiveLinks(AppActivity::openLink);
        Network.startWatching();
        boolean hasRun = Engine.run();
        gameEnded.countDown();
        if (!hasRun) System.exit(1);
    }

    /** Sends the links to the game that uses the data folder. Returns false if there are none, or on failure. */
    private static boolean sendLinksToRunningGame(String[] links) {
        try {
            for (String link : links) RunningGame.sendLink(link);
        } catch (IOException failure) {
            System.err.println("The link does not reach the game that is open: " + failure);
            return false;
        }
        if (links.length > 0) {
            System.out.println("The game that is open follows the link.");
        } else {
            System.err.println("The game is already running with the data folder " + Engine.dataFolder()
                    + ". Another window opens with ./run --player NAME.");
        }
        return links.length > 0;
    }

    /** Closes the game after Ctrl-C or SIGTERM. Otherwise the next start could treat this end as a crash. */
    private static void closeAndWait(CountDownLatch gameEnded) {
        if (gameEnded.getCount() == 0) return;
        Engine.close();
        try {
            if (!gameEnded.await(CLOSE_TIMEOUT_SECONDS, TimeUnit.SECONDS)) Engine.abandon();
        } catch (InterruptedException exception) {
            Thread.currentThread().interrupt();
        }
    }

    /** Reports the network state and the links to the game. Called before the game runs. */
    public static void start(String[] links) {
        Device.runIfNativeExists(AppActivity::HandlerCallback);
        Device.reportNetworkState();
        for (String link : links) openLink(link);
    }

    private static void openLink(String link) {
        Device.runLater(() -> Helper.deepIntegratedMessageRecieved(Helper.readLink(link)));
    }

    /** Writes the line to the device log, because there is no crash reporting service here. */
    public static String printCrashlyticsLog(String line) {
        Engine.log(line);
        return Device.recordCall(line).orDefault("");
    }

    public static void closeApplication() {
        Device.recordCall();
        Engine.end();
    }
}
