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
    using Callback = std::function<void()>;
    PageBridge(engine::WebView& webView, std::function<void(Callback)> runAndClosePage);

    void executeCommand(const std::string& command);
    // Calls a JavaScript function of the page. The function receives `argument` as a string.
    void callPageFunction(std::string_view functionName, std::string_view argument);
    // Calls the function only if the page is one of the game's own. Use this for player data that arrives some time
    // after the request, because another page may have been loaded since then.
    void callFunctionIfGamePage(std::string_view functionName, std::string_view argument);

private:
    enum class AllowedPages;
    struct Command;
    static const Command kCommands[];

    // Returns whether the page belongs to the game, see game_pages.h.
    bool isGamePage() const;
    void requestVcards(const std::string& command);

    engine::WebView& webView_;
    std::function<void(Callback)> runAndClosePage_;
    std::vector<std::string> requestedVcardIds_;
};
