package engine.lib;

/** On a phone, scripts of a web page in the game can call these functions. Here only tests call them. */
public final class MyJavascriptInterface {
    private MyJavascriptInterface() {}

    public static native String getTournamentContentDownloadInfo(String content);
}
