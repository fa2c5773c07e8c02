#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/web/web_view.h"

// Lets a web page and the game communicate. The page sends a command by navigating to a URL with the scheme kScheme,
// which contains the keywords of the command. The game replies by calling a JavaScript function of the page. The layer
// that shows the page owns the bridge.
class PageBridge {
public:
    static constexpr char kScheme[] = "yarveltournamentinfo";

    // `runAndClosePage` runs an action in a later frame, and then closes the page.
    using Errand = std::function<void()>;
    PageBridge(engine::WebView& page, std::function<void(Errand)> leaveFor);

    void obey(const std::string& command);
    // Calls a JavaScript function of the page. The function receives `argument` as a string.
    void answer(std::string_view function, std::string_view text);
    // Calls the function only if the page is one of the game's own. Replies with player data use this, because another
    // page may have been loaded since the request.
    void answerOwnPage(std::string_view function, std::string_view text);

private:
    enum class MayUse;
    struct Command;
    static const Command kCommands[];

    // Returns whether the page belongs to the game. The hosts of such pages are listed in deployment.ini and in the
    // configuration that the server has sent.
    bool isOwnPage() const;
    void askForCards(const std::string& command);

    engine::WebView& page_;
    std::function<void(Errand)> leaveFor_;
    std::vector<std::string> requestedVcardIds_;
};
