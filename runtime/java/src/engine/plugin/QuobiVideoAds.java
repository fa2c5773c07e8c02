package engine.plugin;

import engine.desktop.Device;
import engine.desktop.Engine;
import org.json.JSONObject;

/** The video player. The engine shows the video over the game. */
public final class QuobiVideoAds extends AdsPlugin {
    /** When the first video is on its way. */
    public QuobiVideoAds() {
        if (Device.answerOf("QuobiVideoAds.showAd") == null) Engine.prepareVideo();
    }

    public void showAd(String video, String path, String extra) {
        String set = Device.asked(video, path, extra).set();
        if (set != null) {
            report(set);
        } else {
            Engine.playVideo(getClass().getName(), path);
        }
    }

    /** Also tells its end. */
    public void hideAd() {
        Device.asked();
        Engine.stopVideo();
    }

    /** The engine's word, with the seconds that were watched; none when the file cannot be played. */
    public void videoEnded(String seconds) {
        if (seconds.isEmpty()) {
            report(ERROR + " " + new JSONObject().put("message", "cannot be played"));
        } else {
            report(ENDED + " " + new JSONObject().put("message", "ended").put("videoWatchTime", seconds));
        }
    }
}
