#include <gmock/gmock.h>

#include <csignal>

#include "drawing/drawn_stage.h"
#include "engine/device/files.h"
#include "engine/web/web_view.h"
#include "support/costly_pictures.h"
#include "support/web_server.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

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

// Its number is made of two million letters.
constexpr char kSlow[] = "<ol style='list-style-type: upper-roman' start=2000000000><li>a";

std::string repeated(const std::string& text, int times) {
    std::string all;
    while (times-- > 0) all += text;
    return all;
}

struct WebPages : testing::Test {
    WebPages() {
        setShippedFolder(TEST_DATA "/../../assets");
        web->setContentSize(visibleSize());
        web->setPosition(visibleSize().at(0.5f, 0.5f));
        web->setScriptScheme("quiz", [this](const std::string& address) { story.push_back("script " + address); });
        web->setShouldStart([this](const std::string& address) { return !address.starts_with("app:"); });
        web->setFinished([this](const std::string& address) { story.push_back("done " + address); });
        web->setFailed([this](const std::string& address) { story.push_back("failed " + address); });
        stage.show(web);
    }

    static void serve(WebServer::Connection& client) {
        const std::string target = client.target();
        if (target == "/cup/") return client.answer(kCup);
        if (target == "/cup/style/cup.css") return client.answer(kStyle);
        if (target == "/cup/photo.jpg") return client.answer(readFile(TEST_DATA "/assets/photo.jpg"));
        if (target == "/rules?of=cup") return client.answer("Be quick.");
        if (target == "/slow") return client.answer(kSlow);
        if (target == "/old") return client.answer("", "302 Found", "Location: cup/\r\n");
        if (target == "/circle") return client.answer("", "302 Found", "Location: /circle\r\n");
        if (target == "/local") return client.answer("", "302 Found", "Location: file:///etc/passwd\r\n");
        if (target == "/command") return client.answer("", "302 Found", "Location: quiz://join?tid=7\r\n");
        client.answer("Not here", "404 Not Found");
    }

    std::vector<std::string> nextNews() {
        for (steps = 0; steps < 20'000 && story.empty(); ++steps) {
            stage.step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return std::exchange(story, {});
    }
    std::vector<std::string> load(const std::string& address) {
        web->load(address);
        return nextNews();
    }
    std::vector<std::string> tapLink(std::string_view text) {
        stage.tap(web->scrollToLink(text).value());
        return nextNews();
    }
    std::string message() const {
        const auto found = std::ranges::find_if(web->children(), [](const auto& child) { return as<Label>(child); });
        return as<Label>(*found)->string();
    }

    WebServer server{serve};
    DrawnStage stage{{640, 760}};
    Ref<WebView> web = create<WebView>();
    std::vector<std::string> story;
    int steps = 0;  // until the last news
};

TEST_F(WebPages, AreShownAndTheirLinksFollowed) {
    EXPECT_THAT(load(server.url("/old")), ElementsAre("done " + server.url("/cup/")));
    stage.run(0.2f);
    expectPicture(stage.picture(), "web_page");
    EXPECT_THAT(tapLink("Register"), ElementsAre("script quiz://join?tid=7"));
    EXPECT_THAT(tapLink("The rules"), ElementsAre("done " + server.url("/rules?of=cup")));
    web->goBack();
    EXPECT_THAT(nextNews(), ElementsAre("done " + server.url("/cup/")));
    EXPECT_FALSE(web->canGoBack());
}

TEST_F(WebPages, SayPlainlyWhenTheyFail) {
    EXPECT_THAT(load(server.url("/local")), ElementsAre("failed file:///etc/passwd"));
    for (const char* target : {"/missing", "/circle"}) {
        EXPECT_THAT(load(server.url(target)), ElementsAre("failed " + server.url(target)));
        EXPECT_EQ(message(), "This page could not be loaded.");
    }
    load(server.url("/cup/"));
    EXPECT_THAT(message(), IsEmpty());
}

// It would speak for the page that it was reached from.
TEST_F(WebPages, GiveNoCommandByARedirection) {
    load(server.url("/cup/"));
    EXPECT_THAT(load(server.url("/command")), ElementsAre(testing::StartsWith("failed quiz://join")));
    EXPECT_EQ(web->address(), server.url("/cup/"));
}

TEST_F(WebPages, AreExaminedWhileTheGameGoesOn) {
    EXPECT_THAT(load(server.url("/slow")), ElementsAre("failed " + server.url("/slow")));
    EXPECT_GT(steps, 20);
}

TEST_F(WebPages, HoldNothingUpByTheirPictures) {
    OfflinePages pages;
    pages.files = {{"https://a.test/", "<img src=slow.jpg><img src=huge.png style='width: 100%'><p>a"},
                   {"https://a.test/slow.jpg", jpegOfScans(800)},
                   {"https://a.test/huge.png", hugePng()}};
    EXPECT_THAT(load("https://a.test/"), ElementsAre("done https://a.test/"));
    EXPECT_GT(steps, 20);
}

TEST_F(WebPages, LeaveOutPicturesBeyondTheirLimit) {
    OfflinePages pages;
    const std::string picture = hugePng();
    for (int i = 0; i < 30; ++i) {
        const std::string name = std::to_string(i) + ".png";
        pages.files["https://a.test/"] += "<p><img src=" + name + ">";
        pages.files["https://a.test/" + name] = picture;
    }
    EXPECT_THAT(load("https://a.test/"), ElementsAre("done https://a.test/")) << "all of them would be too tall";
}

TEST_F(WebPages, ThatHeapUpPicturesAreRefused) {
    OfflinePages pages;
    pages.files["https://a.test/a.png"] = readFile(TEST_DATA "/assets/photo.jpg");
    const std::string page =
        "<style>p { position: absolute; width: 400px; height: 700px; background: url(a.png); background-size: 9px }"
        "</style>";
    for (const auto& [layers, result] : {std::pair(10, "done"), {1000, "failed"}}) {
        pages.files["https://a.test/"] = page + repeated("<p>", layers);
        EXPECT_THAT(load("https://a.test/"), ElementsAre(result + std::string(" https://a.test/"))) << layers;
    }
}

TEST_F(WebPages, ThatCannotBeExaminedAreNotCalledTooLarge) {
    const auto before = std::signal(SIGCHLD, SIG_IGN);
    load(server.url("/cup/"));
    std::signal(SIGCHLD, before);
    EXPECT_EQ(message(), "This page could not be loaded.");
}

TEST_F(WebPages, ThatAreHugeOrMeanHarmNothing) {
    OfflinePages pages;
    for (const std::string& huge :
         {repeated("word ", 200'000), repeated("<div>", 5000), repeated("<b><p>", 2000),
          repeated("<table><tr><td>a ", 14) + "b", std::string("<table><td colspan=2000000000>a"),
          repeated("<span style='display: inline-block'>a ", 60), std::string("<p style='height: 9999999px'>a")}) {
        pages.files["https://a.test/"] = huge;
        EXPECT_THAT(load("https://a.test/"), ElementsAre("failed https://a.test/")) << huge.substr(0, 40);
        EXPECT_EQ(message(), "This page is too large to be shown.");
    }
    pages.files["https://a.test/self.css"] =
        "@import url(self.css); @import url(self.css); p { font-size: 99999px; margin: 0 }";
    for (const char* odd : {"<link rel=stylesheet href=self.css><p>a", "<img src='file:///etc/passwd'><img><a>\xff\xfe",
                            "<p style='width: -5px; border: 900px solid; border-radius: 1e9px'>a", ""}) {
        pages.files["https://a.test/"] = odd;
        EXPECT_THAT(load("https://a.test/"), ElementsAre("done https://a.test/")) << odd;
    }
    EXPECT_FALSE(pages.files.contains("file:///etc/passwd"));
}

TEST_F(WebPages, ThatWouldStopOrStallTheLibrariesAreRefused) {
    OfflinePages pages;
    std::string manyFonts;
    for (int size = 1; size <= 200; ++size) {
        manyFonts += "<span style='font-size: " + std::to_string(size) + "px'>a</span>";
    }
    const std::pair<const char*, std::string> cases[] = {
        {"an assertion of the parser", "<table><math><td><mi><select></table>"},
        {"a crash of the layout", "<style>html { display: table-cell }</style>a"},
        {"a variable that names itself", "<style>p { --a: var(--a); color: var(--a) }</style><p>a"},
        {"millions of letters in one number", kSlow},
        {"hundreds of fonts", manyFonts},
        {"a gigabyte of copied attributes", "<p><b title=" + repeated("x", 200'000) + ">" + repeated("<p>a", 5000)},
    };
    for (const auto& [what, page] : cases) {
        pages.files["https://a.test/"] = page;
        EXPECT_THAT(load("https://a.test/"), ElementsAre("failed https://a.test/")) << what;
    }
}

}  // namespace
}  // namespace engine
