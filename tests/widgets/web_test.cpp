/*
 * Opens pages in the game's web view and checks navigation, closing and the commands that pages
 * send to the game. One local server delivers the page that the configuration names as the
 * tournament page, and a second delivers the same content from an address that is not configured.
 * The page logs the functions that the game calls, and `getReply` returns this log for one
 * command. Comparing the replies on both servers shows what depends on the origin of a page. The
 * last two tests check how values are written as JavaScript literals.
 */
#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "game_page.h"
#include "platform/deployment_config.h"
#include "platform/web/external_urls.h"
#include "support/page_link.h"
#include "widget_test.h"
#include "widgets/web/web_view_layer.h"

using namespace engine;

namespace {

class WebPages : public WidgetTest {
protected:
    void SetUp() override {
        WidgetTest::SetUp();
        // Set after the world has started and before a test opens a page, so that connections to
        // the trusted server and its address are accepted as the game's own.
        quobi::deploymentConfig().set("server", "extra_roots", root);
        quobi::deploymentConfig().set("pages", "tournaments", ownPage);
    }

    void openAndWait(const std::string& url) {
        openWebView(url, "CUP");
        waitForPage(world, url);
    }
    std::string getReply(const std::string& command) { return ::sendCommandAndGetReply(world, command); }

    // The order of these members matters: the trusted server takes `root`, and `ownPage` takes its
    // address from that server.
    const std::string root = writableFolder() + "root_of_pages.pem";
    WebServer trustedServer{[](WebServer::Connection& client) { client.respond(kGamePage); }, root};
    WebServer foreignServer{[](WebServer::Connection& client) { client.respond(kGamePage); }};
    const std::string ownPage = trustedServer.url("/today");
};

TEST_F(WebPages, BackKeyReturnsToThePreviousPageAndThenCloses) {
    int inputsBehind = 0;
    addBackKeyListener(screen(), [&] { ++inputsBehind; });
    swallowTouches(screen())->ended = [&](Touch&) { ++inputsBehind; };
    const on_screen::ObjectCounts before = world.countObjects();

    openAndWait(foreignServer.url("/"));
    // The second page replaces the first view, so the foreign page is not part of the history.
    // From "/rules" the back key leads to `ownPage`, and from there it closes the view.
    openAndWait(ownPage);
    world.savePicture("web");
    world.tap("CUP");
    world.tapAt(findLink(currentPage(), "Rules").value());
    waitForPage(world, trustedServer.url("/rules"));
    // The icon is still there when the page has loaded, and disappears within about two seconds.
    EXPECT_TRUE(world.shows("loadingicon.png"));
    world.run(2.1f);
    EXPECT_FALSE(world.shows("loadingicon.png"));

    world.pressBack();
    waitForPage(world, ownPage);
    world.pressBack();
    EXPECT_EQ(world.countObjects(), before);
    EXPECT_EQ(inputsBehind, 0);
}

TEST_F(WebPages, OpenWebViewIfNoneIsOpenDoesNotReplaceAnOpenPage) {
    openWebView(ownPage);
    // The strong reference keeps the first layer alive, so a replacement could not reuse its
    // address and pass the comparison.
    const Ref<WebViewLayer> first = WebViewLayer::current();
    WebViewLayer::openWebViewIfNoneIsOpen(foreignServer.url("/"));
    EXPECT_EQ(WebViewLayer::current(), first.get());
}

TEST_F(WebPages, CloseWhenTheyNavigateToTheClosingUrl) {
    openWebView(quobi::urlThatClosesPage());
    EXPECT_FALSE(WebViewLayer::current());
    openAndWait(ownPage);
    // The added "?done" shows that the closing address is recognized with a query behind it.
    currentPage().evaluateAndWait("location.href = " + toScriptLiteral(quobi::urlThatClosesPage() + "?done"));
    EXPECT_TRUE(world.waitUntil([] { return !WebViewLayer::current(); }));
}

TEST_F(WebPages, RejectFileAndScriptUrls) {
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", ""}) {
        openWebView(address);
        world.processUntilIdle();
        // The view stays open with a message, but the address has not been loaded.
        EXPECT_EQ(currentPage().url(), "");
        EXPECT_TRUE(world.shows("This page could not be loaded.")) << address;
    }
}

TEST_F(WebPages, ReceiveTheExpectedReplyToEachCommandSentToTheGame) {
    openAndWait(ownPage);
    const std::string me = world.game().me().myJid();
    // Commands that lack a required value, such as "is_registered" without a tournament, get no
    // reply. In the id with quotation marks each mark comes back as %22, so it cannot end the
    // string in the script that carries the reply.
    for (const auto& [command, answer] : {
             std::pair<std::string, std::string>{"user_id", "getUserId[\"" + me + "\"]"},
             {"vcard_me?uid=1", "getVcardForMe[\"\"]"},
             {"is_registered?tid=none", "getUserRegistration[\"not_registered\"]"},
             {"contentstatus?tid=cup", "notifyDownloadPercentage[\"" + me + ":cup:0\"]"},
             {"is_registered_contentstatus?tid=a\");b(\"", "notifyDownloadPercentage[\"" + me + ":a%22);b(%22:0\"]"},
             {"userstatus", "getUserStatus[\"\"]"},
             {"app_version", "getAppVersion[\"\"]"},
             {"is_registered", ""},
             {"media_file_url", ""},
         }) {
        // Replies are joined with spaces and cut off where the closing "getAppVersion" begins,
        // which leaves one space at the end.
        EXPECT_EQ(getReply(command), answer.empty() ? "" : answer + " ");
    }
    EXPECT_TRUE(WebViewLayer::current());
}

TEST_F(WebPages, CanRegisterThePlayerForATournament) {
    openAndWait(ownPage);
    sendPageCommand("join?tid=open");
    EXPECT_TRUE(world.waitUntil([&] { return !world.gameServer().receivedStanzas("notifyregistration").empty(); }));
    EXPECT_EQ(world.gameServer().receivedStanzas("notifyregistration")[0]["query"]["tour_id"].text, "open");
    // The server has received the registration, but the game must still process the answer before
    // it reports the new state.
    world.processUntilIdle();
    EXPECT_EQ(getReply("is_registered?tid=open"), "getUserRegistration[\"registered\"] ");
    EXPECT_EQ(getReply("userstatus"), "getUserStatus[\"open:\"] ");
}

TEST_F(WebPages, ReceiveAsynchronousRepliesFromTheGame) {
    openAndWait(ownPage);
    WebViewLayer* layer = WebViewLayer::current();
    // These calls come from the game without a command from the page. Both the result and the
    // progress of a download arrive under the page's own function names.
    layer->notifyTournamentRegistration("open:registered");
    layer->notifyVcardInfoToWebView("Anna;Zoë;");
    layer->notifyMediaDowndload("101");
    EXPECT_EQ(currentPage().evaluateAndWait("return calls.join(' ')"),
              "notifyTournamentRegistration[\"open:registered\"] getVcardForIds[\"Anna;Zoë;\"] "
              "notifyDownloadPercentage[\"101\"]");
}

TEST_F(WebPages, ForeignPagesReceiveNoPlayerData) {
    openAndWait(ownPage);
    // The same view moves on to the foreign page, so permission must follow the current address
    // and not the page it was opened with.
    currentPage().load(foreignServer.url("/"));
    waitForPage(world, foreignServer.url("/"));
    for (const char* command : {"user_id", "vcard_me?uid=1", "vcard?uid=anna"}) {
        EXPECT_EQ(getReply(command), "") << command;
    }
    // The previous page has requested this data.
    WebViewLayer::current()->notifyVcardInfoToWebView("Anna;");
    EXPECT_EQ(getReply("is_registered?tid=cup"), "getUserRegistration[\"not_registered\"] ");
    // The tournament page receives the player's id and the tournament before the number. A foreign
    // page gets the bare number.
    EXPECT_EQ(getReply("contentstatus?tid=cup"), "notifyDownloadPercentage[\"0\"] ");
}

TEST_F(WebPages, ForeignPagesCannotStartADownload) {
    openAndWait(foreignServer.url("/"));
    EXPECT_EQ(getReply("media_file_url=" + web.url("/theirs")), "");
    openAndWait(ownPage);
    EXPECT_EQ(getReply("media_file_url=" + web.url("/ours")), "");
    const auto isAskedFor = [this](const char* file) { return std::ranges::count(web.requestedTargets(), file) > 0; };
    // The foreign request was sent first. Once the later one has arrived, the missing "/theirs" is
    // not just a matter of waiting longer.
    EXPECT_TRUE(world.waitUntil([&] { return isAskedFor("/ours"); }));
    EXPECT_FALSE(isAskedFor("/theirs"));
}

TEST_F(WebPages, CloseWhenTheyOpenTheStoreOrTheLogin) {
    for (const char* command : {"store?nothing", "login?google"}) {
        openAndWait(ownPage);
        sendPageCommand(command);
        EXPECT_TRUE(world.waitUntil([] { return !WebViewLayer::current(); })) << command;
    }
    EXPECT_TRUE(world.game().dialogs().findDialog(DialogSlot::Login));
}

TEST_F(WebPages, BackKeyCancelsAPendingCommandOfThePage) {
    openWebView("");
    const Weak<WebViewLayer> layer = WebViewLayer::current();
    currentPage().load("yarveltournamentinfo://login");
    // After one step the command is still pending and the layer exists. The back key now has to
    // discard both.
    world.step();
    ASSERT_TRUE(layer);
    world.pressBack();
    EXPECT_FALSE(layer);
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Login));
}

TEST(JavaScriptLiteral, EscapesQuotesAndLineBreaks) {
    // The line feed and U+2028 become escapes, because a raw line feed ends a JavaScript string
    // literal with an error, as U+2028 did in older engines.
    EXPECT_EQ(toScriptLiteral("Zoë \"Z\" \\\n\u2028"), R"("Zoë \"Z\" \\\u000a\u2028")");
}

// "07" would be read as an old octal number and "2.4.1" is no number at all, so both stay strings.
// "2." is quoted too, which keeps its exact spelling.
TEST(JavaScriptLiteral, WritesAVersionAsANumberWhenPossible) {
    for (const auto& [version, literal] : {std::pair{"3", "3"},
                                           {"2.4", "2.4"},
                                           {"2.4.1", "\"2.4.1\""},
                                           {"2.", "\"2.\""},
                                           {"07", "\"07\""},
                                           {"", "\"\""}}) {
        EXPECT_EQ(versionToScriptLiteral(version), literal);
    }
}

}  // namespace
