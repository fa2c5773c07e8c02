/*
 * Builds invitations from defaults and stored settings, and hands them to ShareViaHandler for the
 * share sheet, WhatsApp or a mail to the support. Every public share call first clears
 * hasTriedFallbackText_, so each share has one retry of its own. Results come back through a
 * listener, which exists only after listenForShareResults has run. The first ShareFailed opens the
 * sheet again with the lobby's invitation. The other results end in onShareClosed, which informs
 * the running lobby or the play scene that shows its result.
 */
#include "controller/social/sharing.h"

#include <utility>

#include "controller/role_includes.h"
#include "engine/device/files.h"
#include "platform/deployment_config.h"
#include "platform/device/device_helper.h"
#include "sdk/share_via_handler.h"
#include "talk/url_encode.h"

namespace roles {
namespace {

constexpr char kGameName[] = "Yarvel Quiz";
constexpr char kLobby[] = "source_lobby";
constexpr char kParty[] = "source_party";
constexpr char kResult[] = "source_result";  // used by the party information dialog

struct Invitation {
    std::string subject = kGameName;
    std::string text = kGameName;
    std::string link;

    // Leaves out the subject, so WhatsApp, which gets only this message, shows none.
    std::string message() const { return text + "\n" + link; }
};

void log(const char* text) { quobi::logLine("GameController", text); }

// An empty stored text leaves the default in `text` untouched, so an invitation is never blanked
// by a missing translation or setting.
void replaceIfSet(std::string& text, const char* key) {
    if (std::string stored = engine::settings().getText(key); !stored.empty()) text = std::move(stored);
}

// Starts with defaults and overwrites them with the stored texts of the row in kKeys that matches
// `source`. `linkSuffix` is used for the party and the result only, and is ignored for other
// sources.
Invitation invitationFor(const std::string& source, const std::string& linkSuffix) {
    static constexpr struct {
        const char *source, *text, *subject;
    } kKeys[] = {
        {kLobby, keys::kShareHomeText, keys::kShareHomeSubject},
        {kParty, keys::kSharePartyText, keys::kSharePartySubject},
        {kResult, keys::kShareResultText, keys::kShareResultSubject},
    };
    Invitation invitation{.link = "https://" + quobi::deploymentConfig().text("hosts", "share") + "/kquiz/kquiz.php?"};
    // The stored address replaces the whole default, including its "?". This must happen before
    // the suffix is appended, or the suffix would be lost.
    replaceIfSet(invitation.link, keys::kShareUrl);
    if (source == kParty || source == kResult) invitation.link += linkSuffix;
    for (const auto& keysOf : kKeys) {
        if (source != keysOf.source) continue;
        replaceIfSet(invitation.text, keysOf.text);
        replaceIfSet(invitation.subject, keysOf.subject);
    }
    return invitation;
}

std::string deviceInfoForSupport() {
    const quobi::DeviceHelper& device = *quobi::DeviceHelper::getInstance();
    std::string login = "Guest";
    // Guest remains if neither check succeeds. If both succeed, Google wins, because it is checked
    // last.
    if (OwnPlayer::isLoggedInViaFacebook()) login = "Facebook";
    if (OwnPlayer::isLoggedInViaGoogle()) login = "Google";

    std::string facts = "\n\n********** DO NOT DELETE************* ";
    facts += "\nUser id : " + CJabber::getInstance()->GetSettings().user;
    facts += "\nLogin : " + login;
    facts += "\nVersion : " + device.getAppVersion();
    facts += "\nPlatform : Android";
    facts += "\nDevice : " + device.getDeviceModel();
    facts += "\nOS : " + device.getDeviceOsVer();
    return facts + "\n********************************************";
}

}  // namespace

// Registers itself for exactly as long as it lives. Sharing owns it through a unique_ptr, so the
// reference to Sharing stays valid for every callback.
class Sharing::ShareResultListener final : public ShareViaListener {
public:
    explicit ShareResultListener(Sharing& sharing) : sharing_(sharing) {
        ShareViaHandler::getInstance()->addListener(this);
    }
    ~ShareResultListener() { ShareViaHandler::getInstance()->removeListener(this); }

    void onShareCancel() override { sharing_.onShareCancel(); }
    void onShareClosed() override { sharing_.onShareClosed(); }
    void onShareError(ErrorCode code, std::string message) override { sharing_.onShareError(code, message); }

private:
    Sharing& sharing_;
};

Sharing::Sharing(const CommonRoles& commonRoles) : Role(commonRoles) {}
// Defined here because the unique_ptr can delete a ShareResultListener only where that class is
// complete. In the header it is only declared.
Sharing::~Sharing() = default;

void Sharing::listenForShareResults() { shareResultListener_ = std::make_unique<ShareResultListener>(*this); }

void Sharing::callShareVia(const std::string& source, const std::string& extra) {
    hasTriedFallbackText_ = false;
    openShareSheet(source, extra, "");
}

void Sharing::shareViaImage(const std::string& source, const std::string& imagePath) {
    hasTriedFallbackText_ = false;
    const std::string path = imagePath.empty() ? engine::writableFolder() + "yq_sharecreative.png" : imagePath;
    log("Share via image");
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "GameController",
                                        "Called sharevia with image : image path %s", path.c_str());
    ShareViaHandler::getInstance()->fillOnlyTextSharingApps({"messaging"});
    log(config_.configValues().shareViaList.empty() ? "Share via image call 1" : "Share via image call");
    openShareSheet(source, "", path);
}

// Does not reset hasTriedFallbackText_, because onShareError also calls it for the retry. A reset
// here would let a share that keeps failing open the sheet again and again.
void Sharing::openShareSheet(const std::string& source, const std::string& linkSuffix, const std::string& imagePath) {
    const Invitation invitation = invitationFor(source, linkSuffix);
    ShareViaHandler& sheet = *ShareViaHandler::getInstance();
    // A copy, because the party's case below removes an entry and the configuration must keep its
    // full list.
    std::vector<std::string> apps = config_.configValues().shareViaList;
    // Without a configured list of apps, the handler gets no restriction, and the party's WhatsApp
    // exception does not apply either.
    if (apps.empty()) return sheet.share(invitation.subject, invitation.message(), imagePath);
    if (source == kParty) {
        log("Share via image call 1");
        std::erase(apps, "WhatsApp");  // the party room has its own WhatsApp button
    }
    sheet.shareWithApplicationList(apps, invitation.subject, invitation.message(), imagePath);
}

void Sharing::callShareViaWhatsApp(const std::string& source, const std::string& extra, const std::string& text) {
    hasTriedFallbackText_ = false;
    Invitation invitation = invitationFor(source, extra);
    if (source == "source_tournament") {
        if (!text.empty()) invitation.text = text;
        // Only the part from "tid=" on is encoded. If "tid=" starts at position 30, the first 30
        // characters are kept as they are. Without "tid=", the link from invitationFor stays.
        if (const std::size_t tid = extra.find("tid="); tid != std::string::npos) {
            invitation.link = extra.substr(0, tid) + talk_base::UrlEncodeString(extra.substr(tid));
        }
    }
    ShareViaHandler::getInstance()->shareViaWhatsApp(invitation.message());
}

void Sharing::shareViaMail(const std::string& subject) {
    hasTriedFallbackText_ = false;
    std::string support = config_.helpSupportEmailID();
    // The address from the game's configuration has priority, and the one from the deployment is
    // used only if the first is empty.
    if (support.empty()) support = quobi::deploymentConfig().text("support", "mail");
    ShareViaHandler::getInstance()->shareViaMail(support, subject.empty() ? "Yarvel Quiz Support" : subject,
                                                 deviceInfoForSupport());
}

void Sharing::onShareClosed() {
    log("SHARE CLOSED");
    if (LobbyScreen* lobby = screen_.runningLobby()) lobby->onShareClosed();
    // The play scene is informed only while it shows the result, so a share that closes during a
    // running game does not reach it.
    if (PlayScreen* play = screen_.runningPlay(); play && play->isResultShown()) play->onShareClosed();
}

void Sharing::onShareCancel() {
    log("SHARE CANCEL");
    onShareClosed();
}

void Sharing::onShareError(ErrorCode code, const std::string&) {
    log("SHARE ERROR");
    switch (code) {
        case ErrorCode::NoWhatsApp:
            dialogs_.showError("Whatsapp is not installed.", 2);
            break;
        case ErrorCode::NoMail:
            dialogs_.showError("Mail is not properly configured", 2);
            break;
        case ErrorCode::ShareFailed:
            // std::exchange returns the old value and sets the flag in one step. The first failure
            // reads false and retries; the second reads true and goes on to onShareClosed.
            if (std::exchange(hasTriedFallbackText_, true)) break;
            // Returns without onShareClosed, because the sheet is open again and will report its
            // own result. The retry carries no picture.
            return openShareSheet(kLobby, "You think you know enough ?, let's play Yarvel Quiz!", "");
        case ErrorCode::Other:
            break;
    }
    onShareClosed();
}

}  // namespace roles
