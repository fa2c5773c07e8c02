package engine.lib;

/** The functions that scripts of a page in the game's web view may call. */
public final class MyJavascriptInterface {
    private MyJavascriptInterface() {}

    public static native String getTournamentContentDownloadInfo(String content);
}
