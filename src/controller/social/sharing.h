#pragma once

#include <memory>
#include <string>

#include "controller/role.h"

enum class ErrorCode;

namespace roles {

// Invitations that leave the game through the device's other applications, and the mail to support. A source is
// "source_lobby", "source_party" or "source_result", and chooses among the configuration's texts; any other gets the
// game's name.
class Sharing : private Role {
public:
    explicit Sharing(const Basics& basics);
    ~Sharing();

    void listenForShareResults();  // at launch

    // For a party, `extra` goes behind the link: "message=" and the code.
    void callShareVia(const std::string& source, const std::string& extra);
    // With the game's own picture when the path is empty.
    void shareViaImage(const std::string& source, const std::string& imagePath = {});
    // Also for "source_tournament", with its link as `extra` and its own text.
    void callShareViaWhatsApp(const std::string& source, const std::string& extra, const std::string& text);
    void shareViaMail(const std::string& subject);

    // Also when the player is back in the game, since not every application tells.
    void onShareClosed();

private:
    class Listener;

    void onShareCancel();
    void onShareError(ErrorCode code, const std::string& text);
    void openShareSheet(const std::string& source, const std::string& linkEnd, const std::string& imagePath);

    std::unique_ptr<Listener> listener_;
    bool fellBack_ = false;  // the latest share has failed, and a plain one has been tried in its place
};

}  // namespace roles
