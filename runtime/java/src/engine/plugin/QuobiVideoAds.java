package engine.plugin;

import engine.desktop.Device;
import engine.desktop.Engine;
import org.json.JSONObject;

/** Plays videos. The engine shows them on top of the game. */
public final class QuobiVideoAds extends AdsPlugin {
    /** The game creates this plug-in when it begins to load the first video, so the video player is started then. */
    public QuobiVideoAds() {
        if (Device.configuredAnswer("QuobiVideoAds.showAd") == null) Engine.prepareVideo();
    }

    public void showAd(String video, String path, String extra) {
        String configuredResults = Device.recordCall(video, path, extra).configured();
        if (configuredResults != null) {
            report(configuredResults);
        } else {
            Engine.playVideo(getClass().getName(), path);
        }
    }

    /** Stops the video. The engine then calls videoEnded. */
    public void hideAd() {
        Device.recordCall();
        Engine.stopVideo();
    }

    /** Called by the engine with the seconds that were watched, or with "" if the video was not played. */
    public void videoEnded(String seconds) {
        if (seconds.isEmpty()) {
            report(ERROR + " " + new JSONObject().put("message", "cannot be played"));
        } else {
            report(ENDED + " " + new JSONObject().put("message", "ended").put("videoWatchTime", seconds));
        }
    }
}
