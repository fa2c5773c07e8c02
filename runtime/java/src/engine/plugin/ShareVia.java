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
        Device.recordCall(apps);
    }

    public void share(String subject, String text, String image) {
        share(text, Device.recordCall(subject, text, image));
    }

    public void shareWithApplicationList(String apps, String subject, String text, String image) {
        share(text, Device.recordCall(apps, subject, text, image));
    }

    public void shareViaWhatsApp(String text) {
        share(text, Device.recordCall(text));
    }

    public void shareViaMail(String to, String subject, String body) {
        String link = "mailto:" + urlEncode(to).replace("%40", "@") + "?subject=" + urlEncode(subject) + "&body="
                + urlEncode(body.replaceAll("\r?\n", "\r\n"));
        shareAndReport(() -> Engine.openLink(link), Device.recordCall(to, subject, body));
    }

    private static String urlEncode(String text) {
        return URLEncoder.encode(text, StandardCharsets.UTF_8).replace("+", "%20");
    }

    private void share(String text, Device.Answer answer) {
        shareAndReport(() -> copy(text), answer);
    }

    private static void copy(String text) {
        Engine.copyToClipboard(text);
        PracticeServer.notifyTextCopied();
    }

    private void shareAndReport(Runnable action, Device.Answer answer) {
        String results = answer.orDefault(CLOSED);
        if (firstCodeIs(CLOSED, results)) action.run();
        report(results);
    }
}
