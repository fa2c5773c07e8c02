#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "platform/deployment.h"
#include "platform/web/web_address.h"
#include "support/page_link.h"
#include "talking_page.h"
#include "widget_test.h"
#include "widgets/web/web_view_layer.h"

using namespace engine;

namespace {

class Web : public WidgetTest {
protected:
    void SetUp() override {
        WidgetTest::SetUp();
        quobi::deployment().set("server", "extra_roots", root);
        quobi::deployment().set("pages", "tournaments", ownPage);
    }

    void open(const std::string& address) {
        openWebView(address, "CUP");
        awaitPage(world, address);
    }
    std::string answerTo(const std::string& command) { return ::answerTo(world, command); }

    const std::string root = writableFolder() + "root_of_pages.pem";
    WebServer secure{[](WebServer::Connection& client) { client.answer(kTalkingPage); }, root};
    WebServer foreign{[](WebServer::Connection& client) { client.answer(kTalkingPage); }};
    const std::string ownPage = secure.url("/today");
};

TEST_F(Web, TheBackKeyWalksBackAndThenCloses) {
    int heardBehind = 0;
    onBackKey(screen(), [&] { ++heardBehind; });
    swallowTouches(screen())->ended = [&](Touch&) { ++heardBehind; };
    const sight::Counts before = world.counts();

    open(foreign.url("/"));
    open(ownPage);
    world.savePicture("web");
    world.tap("CUP");
    world.tapAt(findLink(openPage(), "Rules").value());
    awaitPage(world, secure.url("/rules"));
    EXPECT_TRUE(world.shows("loadingicon.png"));
    world.run(2.1f);
    EXPECT_FALSE(world.shows("loadingicon.png"));

    world.pressBack();
    awaitPage(world, ownPage);
    world.pressBack();
    EXPECT_EQ(world.counts(), before);
    EXPECT_EQ(heardBehind, 0);
}

TEST_F(Web, APageThatIsOpenStaysWhenAskedForOnce) {
    openWebView(ownPage);
    const Ref<WebViewLayer> first = WebViewLayer::current();
    WebViewLayer::openWebViewOnce(foreign.url("/"));
    EXPECT_EQ(WebViewLayer::current(), first.get());
}

TEST_F(Web, TheFinishAddressClosesItFromTheStartOrLater) {
    openWebView(quobi::finishAddress());
    EXPECT_FALSE(WebViewLayer::current());
    open(ownPage);
    openPage().ask("location.href = " + scriptLiteral(quobi::finishAddress() + "?done"));
    EXPECT_TRUE(world.until([] { return !WebViewLayer::current(); }));
}

TEST_F(Web, OnlyPagesOfTheWebAreLoaded) {
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", ""}) {
        openWebView(address);
        world.settle();
        EXPECT_EQ(openPage().address(), "");
        EXPECT_TRUE(world.shows("This page could not be loaded.")) << address;
    }
}

TEST_F(Web, CommandsAreAnsweredByTheFirstRuleThatFits) {
    open(ownPage);
    const std::string me = world.game().me().myJid();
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
        EXPECT_EQ(answerTo(command), answer.empty() ? "" : answer + " ");
    }
    EXPECT_TRUE(WebViewLayer::current());
}

TEST_F(Web, ThePagesButtonRegistersThePlayerForItsTournament) {
    open(ownPage);
    giveCommand("join?tid=open");
    EXPECT_TRUE(world.until([&] { return !world.house().heard("notifyregistration").empty(); }));
    EXPECT_EQ(world.house().heard("notifyregistration")[0]["query"]["tour_id"].text, "open");
    world.settle();
    EXPECT_EQ(answerTo("is_registered?tid=open"), "getUserRegistration[\"registered\"] ");
    EXPECT_EQ(answerTo("userstatus"), "getUserStatus[\"open:\"] ");
}

TEST_F(Web, LateAnswersReachThePage) {
    open(ownPage);
    WebViewLayer* layer = WebViewLayer::current();
    layer->notifyTournamentRegistration("open:registered");
    layer->notifyVcardInfoToWebView("Anna;Zoë;");
    layer->notifyMediaDowndload("101");
    EXPECT_EQ(openPage().ask("return heard.join(' ')"),
              "notifyTournamentRegistration[\"open:registered\"] getVcardForIds[\"Anna;Zoë;\"] "
              "notifyDownloadPercentage[\"101\"]");
}

TEST_F(Web, OnlyTheGamesOwnPagesLearnWhoPlays) {
    open(ownPage);
    openPage().load(foreign.url("/"));
    awaitPage(world, foreign.url("/"));
    for (const char* command : {"user_id", "vcard_me?uid=1", "contentstatus?tid=cup", "vcard?uid=anna"}) {
        EXPECT_EQ(answerTo(command), "") << command;
    }
    // The previous page has requested this data.
    WebViewLayer::current()->notifyVcardInfoToWebView("Anna;");
    EXPECT_EQ(answerTo("is_registered?tid=cup"), "getUserRegistration[\"not_registered\"] ");
}

TEST_F(Web, OnlyTheGamesOwnPagesMakeItDownloadATournament) {
    open(foreign.url("/"));
    EXPECT_EQ(answerTo("media_file_url=" + web.url("/theirs")), "");
    open(ownPage);
    EXPECT_EQ(answerTo("media_file_url=" + web.url("/ours")), "");
    const auto isAskedFor = [this](const char* file) { return std::ranges::count(web.targets(), file) > 0; };
    EXPECT_TRUE(world.until([&] { return isAskedFor("/ours"); }));
    EXPECT_FALSE(isAskedFor("/theirs"));
}

TEST_F(Web, ThePageGoesWhenItSendsThePlayerElsewhere) {
    for (const char* command : {"store?nothing", "login?google"}) {
        open(ownPage);
        giveCommand(command);
        EXPECT_TRUE(world.until([] { return !WebViewLayer::current(); })) << command;
    }
    EXPECT_TRUE(world.game().dialogs().findDialog(DialogSlot::Login));
}

TEST_F(Web, AnErrandIsDroppedWhenTheBackKeyIsQuicker) {
    openWebView("");
    const Weak<WebViewLayer> layer = WebViewLayer::current();
    openPage().load("yarveltournamentinfo://login");
    world.step();
    ASSERT_TRUE(layer);
    world.pressBack();
    EXPECT_FALSE(layer);
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Login));
}

TEST(WebTexts, NoTextCanLeaveItsQuotes) {
    EXPECT_EQ(scriptLiteral("Zoë \"Z\" \\\n\u2028"), R"("Zoë \"Z\" \\\u000a\u2028")");
}

TEST(WebTexts, AVersionIsANumberWhereItCanBeOne) {
    for (const auto& [version, literal] : {std::pair{"3", "3"},
                                           {"2.4", "2.4"},
                                           {"2.4.1", "\"2.4.1\""},
                                           {"2.", "\"2.\""},
                                           {"07", "\"07\""},
                                           {"", "\"\""}}) {
        EXPECT_EQ(versionLiteral(version), literal);
    }
}

}  // namespace
