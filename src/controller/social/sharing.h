#pragma once

#include <memory>
#include <string>

#include "controller/role.h"

enum class ErrorCode;

namespace roles {

// Sends invitations through other applications of the device, and writes mails to the support. `source` selects the
// text from the configuration. It is "source_lobby", "source_party" or "source_result". With any other source, the text
// is the game's name.
class Sharing : private Role {
public:
    explicit Sharing(const CommonRoles& commonRoles);
    ~Sharing();

    void listenForShareResults();  // called at launch

    // For a party, `extra` is appended to the link. It contains "message=" and the party's code.
    void callShareVia(const std::string& source, const std::string& extra);
    // If the path is empty, shares the picture that the configuration names.
    void shareViaImage(const std::string& source, const std::string& imagePath = {});
    // With "source_tournament", `extra` is the tournament's link, and `text` replaces the usual text.
    void callShareViaWhatsApp(const std::string& source, const std::string& extra, const std::string& text);
    void shareViaMail(const std::string& subject);

    // Also called when the player returns from another app, because not every app reports that it has been closed.
    void onShareClosed();

private:
    class ShareResultListener;

    void onShareCancel();
    void onShareError(ErrorCode code, const std::string& text);
    void openShareSheet(const std::string& source, const std::string& linkSuffix, const std::string& imagePath);

    std::unique_ptr<ShareResultListener> shareResultListener_;
    bool hasTriedFallbackText_ = false;  // the latest share has failed and was repeated with the lobby's text
};

}  // namespace roles
