#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/web/web_view.h"

// How a web page and the game talk. The page goes to an address of our scheme, whose words name a command; the game
// answers by calling one of the page's functions. It belongs to the layer that holds the page.
class PageBridge {
public:
    static constexpr char kScheme[] = "yarveltournamentinfo";

    // `leaveFor` closes the page after an errand, in a later frame.
    using Errand = std::function<void()>;
    PageBridge(engine::WebView& page, std::function<void(Errand)> leaveFor);

    void obey(const std::string& command);
    // Calls `function` with the text as a string.
    void answer(std::string_view function, std::string_view text);
    // For what names a player and comes late: another page may be there by now.
    void answerOwnPage(std::string_view function, std::string_view text);

private:
    enum class MayUse;
    struct Command;
    static const Command kCommands[];

    // One of the installation's or of the server's configuration.
    bool isOwnPage() const;
    void askForCards(const std::string& command);

    engine::WebView& page_;
    std::function<void(Errand)> leaveFor_;
    std::vector<std::string> requestedVcardIds_;
};
