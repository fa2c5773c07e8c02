package engine.plugin;

import engine.desktop.Device;
import org.json.JSONObject;

/** The video player. Nothing is played: a video ends at once. */
public final class QuobiVideoAds extends AdsPlugin {
    public void showAd(String video, String path, String extra) {
        JSONObject end = new JSONObject().put("message", "ended").put("videoWatchTime", "0");
        report(Device.asked(video, path, extra).or(ENDED + " " + end));
    }
}
