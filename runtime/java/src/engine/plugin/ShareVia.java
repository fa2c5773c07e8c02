package engine.plugin;

import java.net.URLEncoder;
import java.nio.charset.StandardCharsets;

import engine.desktop.Device;
import engine.desktop.Engine;
import engine.desktop.PracticeServer;

/** Shares texts by copying them to the clipboard, and mails by opening them in the mail program. */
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
        String link = "mailto:" + escaped(to).replace("%40", "@") + "?subject=" + escaped(subject) + "&body="
                + escaped(body.replaceAll("\r?\n", "\r\n"));
        handOver(() -> Engine.openLink(link), Device.asked(to, subject, body));
    }

    private static String escaped(String text) {
        return URLEncoder.encode(text, StandardCharsets.UTF_8).replace("+", "%20");
    }

    private void share(String text, Device.Answer answer) {
        handOver(() -> copy(text), answer);
    }

    private static void copy(String text) {
        Engine.copyToClipboard(text);
        PracticeServer.tellOfCopy();
    }

    private void handOver(Runnable way, Device.Answer answer) {
        String results = answer.or(CLOSED);
        if (beginsWith(CLOSED, results)) way.run();
        report(results);
    }
}
