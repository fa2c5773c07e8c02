#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "platform/deployment.h"
#include "platform/web/web_address.h"
#include "widget_test.h"
#include "widgets/web/web_texts.h"
#include "widgets/web/web_view_layer.h"

using namespace engine;

namespace {

class Web : public WidgetTest {
protected:
    static constexpr char kOwnPage[] = "https://cups.quiz.test/today";

    void SetUp() override {
        WidgetTest::SetUp();
        quobi::deployment().set("pages", "tournaments", "https://cups.quiz.test/");
    }

    static WebView& page() { return *sight::findNode<WebView>(); }

    void open(const std::string& address) {
        openWebView(address, "CUP");
        world.settle();
    }
    void goTo(const std::string& address) {
        page().load(address);
        world.settle();
    }
    // What the page hears when it gives this command.
    std::string answerTo(const std::string& command) {
        const std::size_t before = page().scripts().size();
        goTo("yarveltournamentinfo://" + command);
        return page().scripts().size() > before ? page().scripts().back().text : "";
    }

    OfflinePages pages;
};

TEST_F(Web, TheBackKeyWalksBackAndThenCloses) {
    pages.files[kOwnPage] = "<h1>Today's cup</h1><p>Ten questions, one winner. <a href='/rules'>Rules</a></p>";
    int heardBehind = 0;
    onBackKey(screen(), [&] { ++heardBehind; });
    swallowTouches(screen())->ended = [&](Touch&) { ++heardBehind; };
    const sight::Counts before = world.counts();

    open("https://elsewhere.test/");
    open(kOwnPage);
    world.savePicture("web");
    world.tap("CUP");
    world.tapAt(page().scrollToLink("Rules").value());
    world.settle();
    EXPECT_EQ(page().address(), "https://cups.quiz.test/rules");
    EXPECT_TRUE(world.shows("loadingicon.png"));
    world.run(2.1f);
    EXPECT_FALSE(world.shows("loadingicon.png"));

    world.pressBack();
    world.settle();
    EXPECT_EQ(page().address(), kOwnPage);
    world.pressBack();
    EXPECT_EQ(world.counts(), before);
    EXPECT_EQ(heardBehind, 0);
}

TEST_F(Web, APageThatIsOpenStaysWhenAskedForOnce) {
    open(kOwnPage);
    WebViewLayer::openWebViewOnce("https://elsewhere.test/");
    world.settle();
    EXPECT_EQ(page().address(), kOwnPage);
}

TEST_F(Web, TheFinishAddressClosesItFromTheStartOrLater) {
    open(quobi::finishAddress());
    EXPECT_FALSE(WebViewLayer::current());
    open(kOwnPage);
    goTo(quobi::finishAddress() + "?done");
    EXPECT_FALSE(WebViewLayer::current());
}

TEST_F(Web, OnlyPagesOfTheWebAreLoaded) {
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)"}) {
        open(address);
        EXPECT_EQ(page().address(), "");
    }
}

TEST_F(Web, CommandsAreAnsweredByTheFirstRuleThatFits) {
    open(kOwnPage);
    const std::string me = world.game().me().myJid();
    EXPECT_EQ(answerTo("user_id"), "getUserId(\"" + me + "\")");
    EXPECT_EQ(answerTo("vcard_me?uid=1"), "getVcardForMe(\"\")");
    EXPECT_EQ(answerTo("is_registered?tid=none"), "getUserRegistration(\"not_registered\")");
    EXPECT_EQ(answerTo("is_registered_contentstatus?tid=a\");b(\""),
              "notifyDownloadPercentage(\"" + me + ":a\\\");b(\\\":0\")");
    EXPECT_THAT(answerTo("userstatus"), testing::StartsWith("getUserStatus(\""));
    EXPECT_THAT(answerTo("app_version"), testing::StartsWith("getAppVersion("));
    EXPECT_EQ(answerTo("is_registered"), "");
    EXPECT_EQ(answerTo("media_file_url"), "");
    EXPECT_TRUE(WebViewLayer::current());
}

TEST_F(Web, ThePagesButtonRegistersThePlayerForItsTournament) {
    open(kOwnPage);
    goTo("yarveltournamentinfo://join?tid=open");
    const auto requests = world.house().heard("notifyregistration");
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0]["query"]["tour_id"].text, "open");
    EXPECT_EQ(answerTo("is_registered?tid=open"), "getUserRegistration(\"registered\")");
}

TEST_F(Web, OnlyTheGamesOwnPagesLearnWhoPlays) {
    for (const char* address : {"http://cups.quiz.test/", "https://cups.quiz.test.evil.test/",
                                "https://cups.quiz.test@evil.test/", "https://evil.test/?https://cups.quiz.test/"}) {
        SCOPED_TRACE(address);
        open(kOwnPage);
        goTo(address);
        for (const char* command : {"user_id", "vcard_me?uid=1", "contentstatus?tid=cup", "vcard?uid=anna"}) {
            EXPECT_EQ(answerTo(command), "") << command;
        }
        WebViewLayer::current()->notifyVcardInfoToWebView("Anna;");  // that the page before has asked for
        EXPECT_TRUE(page().scripts().empty());
        EXPECT_EQ(answerTo("is_registered?tid=cup"), "getUserRegistration(\"not_registered\")");
    }
}

TEST_F(Web, OnlyTheGamesOwnPagesMakeItDownloadATournament) {
    open("https://elsewhere.test/");
    goTo("yarveltournamentinfo://media_file_url=" + web.url("/theirs"));
    goTo(kOwnPage);
    goTo("yarveltournamentinfo://media_file_url=" + web.url("/ours"));
    const auto isAskedFor = [this](const char* file) { return std::ranges::count(web.targets(), file) > 0; };
    EXPECT_TRUE(world.until([&] { return isAskedFor("/ours"); }));
    EXPECT_FALSE(isAskedFor("/theirs"));
}

TEST_F(Web, ThePageGoesWhenItSendsThePlayerElsewhere) {
    open(kOwnPage);
    goTo("yarveltournamentinfo://store?nothing");
    EXPECT_FALSE(WebViewLayer::current());
    open(kOwnPage);
    goTo("yarveltournamentinfo://login?google");
    EXPECT_FALSE(WebViewLayer::current());
    EXPECT_TRUE(world.game().dialogs().findDialog(DialogSlot::Login));
}

TEST_F(Web, AnErrandIsDroppedWhenTheBackKeyIsQuicker) {
    open(kOwnPage);
    const Weak<WebViewLayer> layer = WebViewLayer::current();
    page().load("yarveltournamentinfo://login");
    world.step();
    ASSERT_TRUE(layer);
    world.pressBack();
    EXPECT_FALSE(layer);
    EXPECT_FALSE(world.game().dialogs().findDialog(DialogSlot::Login));
}

TEST(WebTexts, NoTextCanLeaveItsQuotes) {
    EXPECT_EQ(scriptLiteral("Zoë \"Z\" \\\n\u2028"), R"("Zoë \"Z\" \\\u000a\u2028")");
}

}  // namespace
