package engine.plugin;

import engine.desktop.Device;
import engine.desktop.Engine;

/** Sharing: the text goes to the clipboard, from where the player can paste it anywhere. */
public final class ShareVia extends Plugin {
    private static final String CLOSED = "4";

    public ShareVia() {
        super(4, ShareWrapper::nativeOnShareResult);
    }

    public void fillOnlyTextSharingApps(String apps) {
        Device.asked(apps);
    }

    public void share(String subject, String text, String image) {
        share(text, Device.asked(subject, text, image));
    }

    public void shareWithApplicationList(String apps, String subject, String text, String image) {
        share(text, Device.asked(apps, subject, text, image));
    }

    public void shareViaWhatsApp(String text) {
        share(text, Device.asked(text));
    }

    public void shareViaMail(String to, String subject, String body) {
        share(body, Device.asked(to, subject, body));
    }

    private void share(String text, Device.Answer answer) {
        String results = answer.or(CLOSED);
        if (beginsWith(CLOSED, results)) Engine.copyToClipboard(text);
        report(results);
    }
}
