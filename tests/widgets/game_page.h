#pragma once

#include <gtest/gtest.h>

#include "engine/web/web_view.h"
#include "screens/screen_world.h"
#include "widgets/web/web_texts.h"

// A page that communicates with the game, as the real pages do. It records the game's function calls in `calls`.
inline constexpr char kGamePage[] = R"(<h1>Today's cup</h1>
<p>Ten questions, one winner. <a href='/rules'>Rules</a></p><script>
    const calls = [];
    for (const name of ['getUserId', 'getVcardForMe', 'getVcardForIds', 'getUserStatus', 'getUserRegistration',
                        'getAppVersion', 'notifyDownloadPercentage', 'notifyTournamentRegistration']) {
        window[name] = (...values) => calls.push(name + JSON.stringify(values));
    }
</script>)";

inline engine::WebView& currentPage() { return *on_screen::findNode<engine::WebView>(); }

inline void waitForPage(ScreenWorld& world, const std::string& url) {
    ASSERT_TRUE(world.waitUntil([&] { return currentPage().url() == url; })) << url;
    currentPage().evaluateAndWait(
        "return new Promise(done => document.readyState == 'complete' ? done() : onload = done)");
}

// Sends the command from a hidden frame, as pages do that send several commands.
inline void sendPageCommand(const std::string& command) {
    currentPage().evaluateAndWait("const frame = document.createElement('iframe'); frame.hidden = true; frame.src = " +
                                  toScriptLiteral("yarveltournamentinfo://" + command) +
                                  "; document.body.append(frame)");
}

// Sends a command, and returns the function calls with which the game replies. A second command marks the end of the
// reply.
inline std::string sendCommandAndGetReply(ScreenWorld& world, const std::string& command) {
    constexpr char kNext[] = "getAppVersion";
    currentPage().evaluateAndWait("calls.length = 0");
    sendPageCommand(command);
    sendPageCommand("app_version");
    std::string calls;
    const auto haveBothReplied = [&] {
        calls = currentPage().evaluateAndWait("return calls.join(' ')");
        return calls.find(kNext) != std::string::npos;
    };
    EXPECT_TRUE(world.waitUntil(haveBothReplied)) << command;
    return calls.substr(0, calls.rfind(kNext));
}
