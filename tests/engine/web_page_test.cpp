/*
 * Tests the view that shows web pages, from loading and redirections to scrolling, drawing and
 * hostile or broken pages. The fixture's callbacks write what happens into a story, and nextNews
 * steps the stage until something is in it, then hands it over and empties it. Pages come from a
 * local web server or, where OfflinePages is used, from a table of addresses and contents.
 * Pictures of the stage show what was drawn.
 */
#include <gmock/gmock.h>

#include <sys/resource.h>

#include <ranges>

#include "drawing/drawn_stage.h"
#include "engine/device/files.h"
#include "engine/device/safe_transfer.h"
#include "engine/pictures/sprite.h"
#include "engine/web/web_view.h"
#include "support/costly_page.h"
#include "support/costly_pictures.h"
#include "support/web_server.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// The title and the script must not appear as text. Several tags are left open, as HTML allows.
// The last link lies 1500px further down, out of sight in a view of 760 units, so it must be
// scrolled to, and its address leads from /cup/ to /rules.
constexpr char kCup[] = R"(<html><head><link rel="stylesheet" href="style/cup.css"><title>Unseen</title></head><body>
<h1>Winter Cup</h1><img src="photo.jpg" width="120" style="float: right">
<p>Ten questions, <b>fifteen seconds</b> each. <i>नमस्ते</i> &amp; good luck!</p><script>unseen()</script>
<ul><li>Register<li>Enter</ul><ol><li>Win</ol>
<table><tr><th>Rank<th>Coins<tr><td>1<td>5,000</table>
<a class="button" href="quiz://join?tid=7">Register</a>
<p style="margin-top: 1500px"><a href="../rules?of=cup">The rules</a></p>)";

constexpr char kStyle[] =
    R"(body { background: #fff8e1; color: #214444 } h1 { color: #9444d6; text-transform: uppercase }
td, th { border-bottom: 1px solid #214444; padding: 4px 12px }
a.button { display: block; margin: 16px 40px; padding: 12px; text-align: center; text-decoration: none; color: white;
  font-weight: 900; background: #ff8c21; border-radius: 14px; border-bottom: 5px solid #c9540a })";

// That it has worked, however busy the machine is.
double secondsOfThisThread() {
    timespec time{};
    // Time spent asleep or waiting for the processor does not count. 2 seconds and 500,000,000
    // nanoseconds give 2.5.
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// In kilobytes.
long mostMemoryInUse() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    // This is a peak that never falls, so the difference of two readings tells how far the peak
    // has risen in between.
    return usage.ru_maxrss;
}

// Gives a test a view that fills the stage and reports into the story, with the outcome as the
// first word: script, done or failed.
struct WebPages : testing::Test {
    WebPages() {
        setShippedFolder(TEST_DATA "/../../assets");
        web->setContentSize(visibleSize());
        web->setPosition(visibleSize().at(0.5f, 0.5f));
        // Addresses with this scheme are handed to the game as commands instead of being loaded.
        web->setScriptScheme("quiz", [this](const std::string& address) { story.push_back("script " + address); });
        web->setShouldStart([this](const std::string& address) { return !address.starts_with("app:"); });
        web->setFinished([this](const std::string& address) { story.push_back("done " + address); });
        web->setFailed([this](const std::string& address) { story.push_back("failed " + address); });
        stage.show(web);
    }

    // The target is compared with its query. The redirections lead to a relative address, in a
    // circle, to a local file and to a command of the game; anything else is answered with 404.
    static void serve(WebServer::Connection& client) {
        const std::string target = client.target();
        if (target == "/cup/") return client.answer(kCup);
        if (target == "/cup/style/cup.css") return client.answer(kStyle);
        if (target == "/cup/photo.jpg") return client.answer(readFile(TEST_DATA "/assets/photo.jpg"));
        if (target == "/rules?of=cup") return client.answer("Be quick.");
        if (target == "/old") return client.answer("", "302 Found", "Location: cup/\r\n");
        if (target == "/circle") return client.answer("", "302 Found", "Location: /circle\r\n");
        if (target == "/local") return client.answer("", "302 Found", "Location: file:///etc/passwd\r\n");
        if (target == "/command") return client.answer("", "302 Found", "Location: quiz://join?tid=7\r\n");
        client.answer("Not here", "404 Not Found");
    }

    std::vector<std::string> nextNews() {
        longestStep = 0;
        // Gives up after 60,000 steps, at least a minute, and then returns an empty list, which
        // the matchers of the tests report.
        for (int steps = 0; steps < 60'000 && story.empty(); ++steps) {
            const double start = secondsOfThisThread();
            stage.step();
            longestStep = std::max(longestStep, secondsOfThisThread() - start);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // Emptying the story matters: news left behind would end the next wait before its first
        // step.
        return std::exchange(story, {});
    }
    std::vector<std::string> load(const std::string& address) {
        web->load(address);
        return nextNews();
    }
    // So that all of the view is drawn.
    void runPatiently() {
        // This object is needed for its lifetime alone, so it must be made before the stage runs.
        const OfflinePages framesWait;
        stage.run(0.2f);
    }
    std::vector<std::string> tapLink(std::string_view text) {
        // The link is scrolled into view and tapped where it then lies. If there is no such link,
        // value() throws and the test fails.
        stage.tap(web->scrollToLink(text).value());
        return nextNews();
    }
    std::string message() const {
        // Takes the first label among the children. It must exist even when nothing has failed;
        // its text is then empty.
        const auto found = std::ranges::find_if(web->children(), [](const auto& child) { return as<Label>(child); });
        return as<Label>(*found)->string();
    }

    WebServer server{serve};
    DrawnStage stage{{640, 760}};
    Ref<WebView> web = create<WebView>();
    std::vector<std::string> story;
    double longestStep = 0;  // until the last news, in seconds
};

TEST_F(WebPages, AreShownAndTheirLinksFollowed) {
    // The one piece of news names the address where the redirection ended, not the one that was
    // asked for.
    EXPECT_THAT(load(server.url("/old")), ElementsAre("done " + server.url("/cup/")));
    runPatiently();
    expectPicture(stage.picture(), "web_page");
    EXPECT_THAT(tapLink("Register"), ElementsAre("script quiz://join?tid=7"));
    EXPECT_THAT(tapLink("The rules"), ElementsAre("done " + server.url("/rules?of=cup")));
    web->goBack();
    EXPECT_THAT(nextNews(), ElementsAre("done " + server.url("/cup/")));
    // Neither the redirection nor the command may have left an entry in the history.
    EXPECT_FALSE(web->canGoBack());
}

// A folded menu above plain text, then a list with more words than anybody reads.
TEST_F(WebPages, LeadSomewhereWhereALinkIsSeen) {
    OfflinePages pages;
    // Each card holds 200 times two words, so the 20 cards below make 8000 words.
    const std::string card =
        "<a href='quiz://cup' style='display:block'>" + repeated("<b>Ten questions</b> ", 200) + "</a>";
    pages.files["https://quiz.test/"] =
        "<div style='height:0;overflow:hidden'><a href='quiz://menu' style='display:block;height:90px'>Menu</a></div>"
        "<p>Choose a cup</p>" +
        repeated(card, 20) + "<a href='quiz://last'>Last</a>";
    load("https://quiz.test/");
    // This is 38 units below the upper edge, where the folded menu would lie if it were not cut
    // off. No command may follow.
    stage.tap(visibleSize().at(0.5f, 0.95f));
    runPatiently();
    EXPECT_THAT(story, IsEmpty());
    EXPECT_THAT(tapLink("Last"), ElementsAre("script quiz://last"));
}

TEST_F(WebPages, AreSeenInTheirWholeWidth) {
    OfflinePages pages;
    pages.files["https://long.test/"] =
        "<body style='margin: 0'><a href='quiz://last' style='display: block; margin: 1400px 0 0 700px; width: 100px; "
        "height: 100px; background: #ff8c21'>Last</a>";
    load("https://long.test/");
    // The page is 800px wide and shrinks to 640 units, a scale of 0.8. The link from 700px to
    // 800px then lies between 560 and 640 with its middle at 600, and its height of 80 units puts
    // the middle 40 above the lower edge.
    ASSERT_EQ(web->scrollToLink("Last").value(), Vec2(600, 40));
    stage.run(0.2f);
    EXPECT_EQ(stage.picture().at(639, 759), Color(255, 140, 33));
    EXPECT_THAT(tapLink("Last"), ElementsAre("script quiz://last"));

    pages.files["https://short.test/"] =
        "<body style='margin: 0; background: #214444'><div style='background: #ff8c21'>a</div><p style='width: "
        "800px'>a";
    load("https://short.test/");
    stage.run(0.2f);
    // The paragraph makes the page 800px wide, and the block without a width must reach across all
    // of it.
    EXPECT_EQ(stage.picture().at(639, 5), Color(255, 140, 33)) << "what has no width of its own";
    EXPECT_EQ(stage.picture().at(639, 759), Color(33, 68, 68)) << "below the page";
}

TEST_F(WebPages, StayReadableHoweverWide) {
    OfflinePages pages;
    const auto placeOfLink = [&](const std::string& style) {
        pages.files["https://a.test/"] = "<body style='margin: 0; " + style +
                                         "'><p style='width: 1000000px'>a<p><a href='quiz://a' style='display: block; "
                                         "width: 100px'>Link</a>";
        load("https://a.test/");
        return web->scrollToLink("Link").value().x;
    };
    // The middle of the link is at 50px. A result of 32 means a scale of 0.64, so 640 units show
    // 1000px and the page shrinks no further, however wide it is. A result of 80 means a scale of
    // 1.6, where 640 units show 400px.
    EXPECT_EQ(placeOfLink(""), 32);
    EXPECT_EQ(placeOfLink("overflow-x: hidden"), 80);  // the page itself cuts off what is too wide
}

// The library knows neither these colours nor the question whether the phone is dark.
TEST_F(WebPages, HaveBlackLettersOnWhiteRatherThanOnBlack) {
    OfflinePages pages;
    pages.files["https://a.test/dark.css"] = "@media (prefers-color-scheme: dark) { body { background: #000000 } }";
    // The dark style is given once in the page and once as a file. The others set the paper by a
    // gradient or a variable, or the letters by hsl.
    for (const std::string& style :
         {"<style>" + pages.files["https://a.test/dark.css"] + "</style>",
          std::string("<link rel=stylesheet href=dark.css>"),
          std::string("<style>body { background: linear-gradient(180deg, #ffffff 20%, #eeeeff) }</style>"),
          std::string("<style>:root { --paper: white } html { background-color: var(--paper) }</style>"),
          std::string("<style>p { color: hsl(0, 0%, 0%) }</style>")}) {
        pages.files["https://a.test/"] = style + "<p>Letters";
        load("https://a.test/");
        const Image picture = stage.picture();
        // The point lies away from the letters and shows the paper, while the count proves that
        // black letters were drawn at all.
        EXPECT_EQ(picture.at(320, 200), colors::white) << style;
        EXPECT_GT(std::ranges::count(picture.pixels(), colors::black), 0) << style;
    }
}

TEST_F(WebPages, SayPlainlyWhenTheyFail) {
    // The address in the news is the local file that the redirection led to, whereas the missing
    // page and the circle are reported by the address asked for.
    EXPECT_THAT(load(server.url("/local")), ElementsAre("failed file:///etc/passwd"));
    for (const char* target : {"/missing", "/circle"}) {
        EXPECT_THAT(load(server.url(target)), ElementsAre("failed " + server.url(target)));
        EXPECT_EQ(message(), "This page could not be loaded.");
    }
    // A page that loads must also clear the message of the failure before it.
    load(server.url("/cup/"));
    EXPECT_THAT(message(), IsEmpty());
}

TEST_F(WebPages, TrustTheRootsOfTheGame) {
    const std::string root = testing::TempDir() + "root_of_pages.pem";
    const WebServer safe([](WebServer::Connection& client) { client.answer("a"); }, root);
    // The same address fails before the root is known and loads afterwards, so the root alone
    // makes the difference.
    EXPECT_THAT(load(safe.url("/")), ElementsAre("failed " + safe.url("/")));
    setHttpRoots(root);
    EXPECT_THAT(load(safe.url("/")), ElementsAre("done " + safe.url("/")));
    // The roots are set by a free function and not by the fixture, so they are set back for the
    // tests that follow.
    setHttpRoots("");
}

// It would speak for the page that it was reached from.
TEST_F(WebPages, GiveNoCommandByARedirection) {
    load(server.url("/cup/"));
    EXPECT_THAT(load(server.url("/command")), ElementsAre(testing::StartsWith("failed quiz://join")));
    // The page that was there before stays the current one.
    EXPECT_EQ(web->address(), server.url("/cup/"));
}

TEST_F(WebPages, AreDrawnAheadOfAHardFling) {
    OfflinePages pages;
    pages.files["https://a.test/"] = "<body style='background: #214444'><p style='height: 90000px'>";
    load("https://a.test/");
    const auto hasBlank = [this] {
        const Image picture = stage.picture();
        // The page is dark throughout, so a white point in the middle column is a part that has
        // not been drawn yet.
        const auto isPaper = [&](int y) { return picture.at(320, y) == colors::white; };
        return std::ranges::any_of(std::views::iota(0, picture.height()), isPaper);
    };
    // The finger covers 600 units in four frames of 1/30 second, 4500 units per second, first one
    // way and then back.
    for (const float way : {600.0f, -600.0f}) {
        stage.touch({320, 380 - way / 2});
        for (int frame = 1; frame <= 4; ++frame) {
            stage.move({320, 380 - way / 2 + way * static_cast<float>(frame) / 4});
            stage.step(1.0f / 30);
        }
        stage.lift({320, 380 + way / 2});
        // Looks at each frame of the second after the finger is lifted, because a gap may last for
        // a single frame.
        for (int frame = 0; frame < 30; ++frame) {
            stage.step(1.0f / 30);
            ASSERT_FALSE(hasBlank()) << "frame " << frame << " of a way of " << way;
        }
    }
}

TEST_F(WebPages, AreDrawnAnewForOtherPixels) {
    OfflinePages pages;
    pages.files["https://a.test/"] = kCup;
    load("https://a.test/");
    // Finds the highest density of a texture in the tree below a node. The lambda gets itself as
    // an argument because it cannot name itself.
    const auto sharpest = [this](auto& self, const Node& node) -> float {
        const auto* sprite = as<const Sprite>(&node);
        float density = sprite && sprite->texture() ? sprite->texture()->density() : 0;
        for (const auto& child : node.children()) density = std::max(density, self(self, *child));
        return density;
    };
    EXPECT_EQ(sharpest(sharpest, *web), 1);
    // The stage keeps its 640 pixels but is now 320 units wide, so a unit covers two pixels and
    // the page must be drawn again at density 2.
    director().setDesignResolution({320, 380}, Director::Fixed::Width);
    stage.run(0.2f);
    EXPECT_EQ(sharpest(sharpest, *web), 2);
}

TEST_F(WebPages, ThatStopTheLibrariesAreNotShown) {
    // These pages bring down the parser, the layout or the memory. The test itself must live on
    // and get an ordinary failure, with another message than for a page that could not be loaded.
    const std::pair<const char*, const char*> cases[] = {
        {"an assertion of the parser", "<table><math><td><mi><select></table>"},
        {"a crash of the layout", "<style>html { display: table-cell }</style>a"},
        {"more memory than there is", "<table><td colspan=2000000000>a"},
    };
    for (const auto& [what, page] : cases) {
        const WebServer stranger([&page = page](WebServer::Connection& client) { client.answer(page); });
        EXPECT_THAT(load(stranger.url("/")), ElementsAre("failed " + stranger.url("/"))) << what;
        EXPECT_EQ(message(), "This page cannot be shown.") << what;
    }
}

// Whether or not they are shown in the end.
TEST_F(WebPages, HoldNothingUp) {
    for (const std::string& page : {costlyPage(), std::string(16'000'000, '\xff')}) {
        const WebServer stranger([&](WebServer::Connection& client) { client.answer(page); });
        // Either outcome is accepted here, as long as exactly one comes.
        EXPECT_THAT(load(stranger.url("/")), SizeIs(1));
        // Measures the processor time of the longest step on this thread, so work done elsewhere
        // does not count.
        EXPECT_LT(longestStep, 1) << page.substr(0, 20);
    }
}

// Behind each small picture are 15 MB.
TEST_F(WebPages, LeaveOutFilesBeyondTheirLimit) {
    std::string page;
    for (int i = 0; i < 64; ++i) page += "<img src=" + std::to_string(i) + ">";
    // The picture stays readable, because a PNG decoder stops at the end mark and does not need
    // the bytes behind it.
    const std::string star = readFile(TEST_DATA "/assets/star.png") + std::string(15'000'000, 'a');
    const WebServer stranger(
        [&](WebServer::Connection& client) { client.answer(client.target() == "/" ? page : star); });
    const long before = mostMemoryInUse();
    EXPECT_THAT(load(stranger.url("/")), ElementsAre("done " + stranger.url("/")));
    // The 64 files amount to 960 MB, but the peak may rise by less than 50,000 kilobytes, and the
    // page must still be shown.
    EXPECT_LT(mostMemoryInUse() - before, 50'000);
}

TEST_F(WebPages, ThatAreOddAreShown) {
    OfflinePages pages;
    // A style sheet that imports itself twice would double the work at each level if it were
    // followed without a limit.
    pages.files["https://a.test/self.css"] =
        "@import url(self.css); @import url(self.css); p { font-size: 99999px; margin: 0 }";
    pages.files["https://a.test/slow.jpg"] = jpegOfScans(800);
    pages.files["https://a.test/huge.png"] = hugePng();
    for (const std::string& odd :
         {std::string("<link rel=stylesheet href=self.css><p>a"), std::string("<img><a>\xff\xfe"),
          std::string("<p style='width: -5px; border: 900px solid; border-radius: 1e9px'>a"), std::string(),
          std::string("<img src=slow.jpg><img src=huge.png style='width: 100%'><p>a"),
          std::string("<p style='height: 2000000000px'>a"), repeated("word ", 20'000), repeated("<b><p>", 500)}) {
        pages.files["https://a.test/"] = odd;
        EXPECT_THAT(load("https://a.test/"), ElementsAre("done https://a.test/")) << odd.substr(0, 60);
        // Drawing is part of the test, since enormous sizes may do harm only after the page is
        // reported as done.
        stage.run(0.2f);
    }
}

}  // namespace
}  // namespace engine
