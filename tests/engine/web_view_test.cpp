/*
 * Tests a web view that loads pages from small web servers, which the tests start themselves. The
 * fixture's handlers turn each loaded page, failed page and command link into a line of text in
 * `events`. Helpers such as load() and tapLink() start something, step the stage until an event
 * arrives, and return the collected events, so tests compare whole lists and notice surplus
 * events, too. Other tests wait for a pixel, an address or the answer of a script in the page. The
 * content of "/page" is shared with the server's thread behind a mutex. Environment variables,
 * child processes and certificate settings outlive a single view, so the order of setting and
 * resetting them matters.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <mutex>
#include <span>

#include "drawing/drawn_stage.h"
#include "engine/device/files.h"
#include "engine/device/http_transfer.h"
#include "engine/pictures/sprite.h"
#include "engine/web/web_view.h"
#include "support/child_processes.h"
#include "support/page_link.h"
#include "support/step_until.h"
#include "support/web_server.h"

namespace engine {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

// Served as "/cup/", so its relative addresses cover several cases: "style/cup.css" becomes
// "/cup/style/cup.css", "photo.jpg" becomes "/cup/photo.jpg", and "../rules?of=cup" becomes
// "/rules?of=cup". serve() must know each of them. The margin of 1500px puts the last link far
// below the visible part of the page.
constexpr char kCupPage[] =
    R"(<html><head><link rel="stylesheet" href="style/cup.css"><title>Unseen</title></head><body>
<h1>Winter Cup</h1><img src="photo.jpg" width="120" style="float: right">
<p>Ten questions, <b>fifteen seconds</b> each. <i>नमस्ते</i> &amp; good luck!</p>
<ul><li>Register<li>Enter</ul><ol><li>Win</ol>
<table><tr><th>Rank<th>Coins<tr><td>1<td>5,000</table>
<a class="button" href="quiz://join?tid=7">Register</a>
<p style="margin-top: 1500px"><a href="../rules?of=cup">The rules</a></p>)";

constexpr char kCupStyle[] =
    R"(body { background: #fff8e1; color: #214444 } h1 { color: #9444d6; text-transform: uppercase }
td, th { border-bottom: 1px solid #214444; padding: 4px 12px }
a.button { display: block; margin: 16px 40px; padding: 12px; text-align: center; text-decoration: none; color: white;
  font-weight: 900; background: #ff8c21; border-radius: 14px; border-bottom: 5px solid #c9540a })";

// Returns the processor time of this thread, which does not depend on how busy the machine is.
double threadProcessorSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// Each test gets its own server, stage and view. Events are collected as text, with the prefix
// "script " for a command, "done " for a loaded page and "failed " for an error, followed by the
// address.
struct WebViewTest : testing::Test {
    WebViewTest() {
        setAssetsFolder(TEST_DATA "/../../assets");
        web->setContentSize(visibleSize());
        web->setPosition(visibleSize().at(0.5f, 0.5f));
        web->setCommandScheme("quiz", [this](const std::string& address) { events.push_back("script " + address); });
        // The filter accepts every address that does not begin with "app:". Pages that fail in
        // these tests therefore fail for another reason than this filter.
        web->setNavigationFilter([](const std::string& address) { return !address.starts_with("app:"); });
        web->setPageLoadedHandler([this](const std::string& address) { events.push_back("done " + address); });
        web->setLoadFailedHandler([this](const std::string& address) { events.push_back("failed " + address); });
        stage.show(web);
    }

    // Runs on the server's thread, so it may only touch members that are locked or atomic. The
    // first match wins. "/page" is compared as a prefix, so that "/page?600px" returns the same
    // content and the script in the page can read the query. A target that no line knows gets
    // status 404.
    void serve(WebServer::Connection& client) {
        const std::string target = client.target();
        if (target.starts_with("/page")) return client.respond(servedPage());
        if (target == "/silent") return client.waitUntilClientCloses();
        // Announces 2000 bytes but sends only 1009: a comment of 1000 dashes and its 9 delimiting
        // characters. The browser has received data, yet has nothing to show, and keeps waiting
        // for the remaining 991 bytes.
        if (target == "/unfinished") {
            client.sendHeaders(2000);
            client.write("<!-- " + std::string(1000, '-') + " -->");
            return client.waitUntilClientCloses();
        }
        // Sends 8 invisible comments with pauses of half a second, so the real content begins
        // after 4 seconds. That is longer than the limit of 3 seconds in the test, while each
        // single pause is much shorter. The page is read once for the announced length and once
        // for the body, so a test must not change it during this answer.
        if (target == "/slow") {
            const std::string part = "<!-- " + std::string(1000, '-') + " -->";
            client.sendHeaders(8 * part.size() + servedPage().size());
            for (int i = 0; i < 8; ++i) {
                client.write(part);
                std::this_thread::sleep_for(std::chrono::milliseconds(500));
            }
            return client.write(servedPage());
        }
        // A script of 8 spaces, which does nothing when it runs. One byte arrives every half
        // second, so it takes 4 seconds, twice the limit of the test that uses it. The announced
        // length must equal the number of bytes in the loop.
        if (target == "/script") {
            client.sendHeaders(8);
            for (int i = 0; i < 8; ++i) {
                std::this_thread::sleep_for(std::chrono::milliseconds(500));
                client.write(" ");
            }
            return;
        }
        // Status 303 makes the browser fetch the receipt with a new GET request. The receipt takes
        // 5 seconds, which is longer than the limit of 2 seconds in the form test.
        if (target == "/pay") return client.respond("", "303 See Other", "Location: /receipt\r\n");
        if (target == "/receipt") {
            std::this_thread::sleep_for(std::chrono::seconds(5));
            return client.respond("Paid");
        }
        // "no-store" forces the browser to request the page again when the player goes back to it.
        // This second request is never answered, so the view stays in the middle of going back for
        // as long as a test needs.
        if (target == "/once") {
            if (++onceRequestCount > 1) return client.waitUntilClientCloses();
            return client.respond("Once", "200 OK", "Cache-Control: no-store\r\n");
        }
        if (target == "/cup/") return client.respond(kCupPage);
        if (target == "/cup/style/cup.css") return client.respond(kCupStyle);
        if (target == "/long.wav") {
            // The sound data contains zero bytes, so its length must be passed explicitly: a plain
            // `const char*` would end at the first zero. The subtracted 1 is the zero that the
            // compiler adds to the literal.
            constexpr char kSound[] =
                "RIFF\0\0\0\x40WAVEfmt \x10\0\0\0\1\0\1\0\0\x77\1\0\0\xEE\2\0\2\0\x10\0data\0\0\0\x40";
            // Announces 1 GiB, sends 32 MiB of it and then keeps the connection open. A browser
            // that wants the whole file can therefore never finish, and its temporary file still
            // exists when the test looks for it.
            client.sendHeaders(1 << 30);
            client.write({kSound, sizeof kSound - 1});
            for (int i = 0; i < 32; ++i) client.write(std::string(1 << 20, '\0'));
            return client.waitUntilClientCloses();
        }
        if (target == "/cup/photo.jpg") return client.respond(readFile(TEST_DATA "/assets/photo.jpg"));
        if (target.starts_with("/rules?of=")) return client.respond("Be quick.");
        if (target == "/old") return client.respond("", "302 Found", "Location: cup/\r\n");
        if (target == "/moved.jpg") return client.respond("", "302 Found", "Location: /cup/photo.jpg\r\n");
        // The difference between these two error answers matters: the first has text that the
        // player can read, the second has a body with nothing but a line break.
        if (target == "/declined") return client.respond("Card declined", "402 Payment Required");
        if (target == "/failed") return client.respond("<body>\n</body>", "500 Internal Server Error");
        if (target == "/empty") return client.respond("", "204 No Content");
        if (target == "/password") return client.respond("", "401 Unauthorized", "WWW-Authenticate: Basic\r\n");
        if (target == "/circle") return client.respond("", "302 Found", "Location: /circle\r\n");
        if (target == "/local") return client.respond("", "302 Found", "Location: file:///etc/passwd\r\n");
        if (target == "/command") return client.respond("", "302 Found", "Location: quiz://join?tid=7\r\n");
        client.respond("Not here", "404 Not Found");
    }

    // Returns as soon as there is at least one event, or an empty list after 60,000 steps, which
    // take at least a minute because of the pauses. Events that are already waiting are returned
    // without any step. The list is emptied, so the next call reports only what happens later.
    std::vector<std::string> waitForEvents() {
        longestStep = 0;
        for (int steps = 0; steps < 60'000 && events.empty(); ++steps) {
            // Measures processor time instead of elapsed time, so that other programs on the
            // machine cannot make a step look slow. The pause below is outside of the measurement.
            const double start = threadProcessorSeconds();
            stage.step();
            longestStep = std::max(longestStep, threadProcessorSeconds() - start);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return std::exchange(events, {});
    }
    // Unlike waitForEvents(), this does not stop at the first event but keeps stepping for the
    // whole time. It is meant for checks that nothing happens, or that nothing else follows.
    std::vector<std::string> eventsWithin(std::chrono::seconds time) {
        const auto end = std::chrono::steady_clock::now() + time;
        EXPECT_TRUE(waitUntil([&] { return std::chrono::steady_clock::now() > end; }));
        return std::exchange(events, {});
    }
    bool waitUntil(const std::function<bool()>& condition) {
        return stepUntil(condition, [this] { stage.step(); });
    }
    // Does not clear older events. If one is left over, waitForEvents() returns it at once instead
    // of waiting for this page, so a test must first fetch or clear what it does not expect.
    std::vector<std::string> load(const std::string& address) {
        web->load(address);
        return waitForEvents();
    }
    // Sets the content that the server returns for "/page".
    void setServedPage(const std::string& html) {
        const std::lock_guard lock(pageMutex);
        page = html;
    }
    std::string servedPage() {
        const std::lock_guard lock(pageMutex);
        return page;
    }
    void show(const std::string& html) {
        // The content must be set before the request, because the server reads it while it
        // answers. A failed assertion only leaves this function, and the test itself continues.
        setServedPage(html);
        ASSERT_THAT(load(server.url("/page")), ElementsAre("done " + server.url("/page")));
    }
    // Loads a page with this content and an image that never arrives. Returns all events until some time after the game
    // would give up an empty page.
    std::vector<std::string> loadWithAMissingImage(const std::string& content) {
        // Uses load() of the view directly instead of show(), because "done" is not expected while
        // the image is outstanding. The 8 seconds are four times the limit of 2 seconds, so a page
        // that is given up produces its "failed" event within this time.
        const WebServer silent([](WebServer::Connection& client) { client.waitUntilClientCloses(); });
        setServedPage(content + "<img src='" + silent.url("/") + "'>");
        web->setMaxSecondsWithoutProgress(2);
        web->load(server.url("/page"));
        return eventsWithin(std::chrono::seconds(8));
    }
    std::vector<std::string> tapLink(const std::string& text) {
        stage.tap(findLink(*web, text).value());
        return waitForEvents();
    }
    // Inserts a link at the top of the current page and taps it. In contrast to load(), the page
    // itself then navigates, as after a touch by the player, and the view can go back afterwards.
    // The address stands inside of two kinds of quotes, so it must contain neither.
    std::vector<std::string> followLink(const std::string& address) {
        web->evaluateAndWait("document.body.insertAdjacentHTML('afterbegin', '<a href=\"" + address +
                             "\">This way</a>')");
        return tapLink("This way");
    }
    // Versions of the browser engine draw the edges of letters a little lighter or darker, so the colors of neighboring
    // pixels are accepted, too. But if only a short word is missing, the test must fail.
    void expectPagePicture(const std::string& name) {
        // With one pixel per unit of the 640 by 760 stage, the picture has 486,400 pixels, and a
        // share of 0.00015 allows about 73 of them to differ by more than the accepted distance.
        expectPicture(stage.drawScene(), name, {.distance = 1, .maxDifferentShare = 0.00015});
    }
    // Returns whether the page shows a question or a message. The page is darkened behind both.
    bool isDialogShown() { return stage.drawScene().at(10, 10).r < 150; }
    // Returns the text of the first label among the children of the view. The label also exists
    // when there is no error. Its text is empty then, which tests use to check that a message has
    // disappeared.
    std::string errorMessage() const {
        const auto found = std::ranges::find_if(web->children(), [](const auto& child) { return as<Label>(child); });
        return as<Label>(*found)->string();
    }

    std::mutex pageMutex;  // protects `page`, which the server reads on its own thread
    std::string page;
    std::atomic<int> onceRequestCount = 0;
    // Must be declared after the mutex, the page and the counter. Members are created in the order
    // of declaration and destroyed in reverse, so the server's thread, which uses these three in
    // serve(), starts after them and ends before them.
    WebServer server{[this](WebServer::Connection& client) { serve(client); }};
    DrawnStage stage{{640, 760}};
    Ref<WebView> web = create<WebView>();
    std::vector<std::string> events;
    double longestStep = 0;  // processor time in seconds, since the last call of waitForEvents()
};

// "/old" redirects to the relative address "cup/", and the event must contain the final address
// "/cup/". The redirection must not leave a history entry, so canGoBack() is false after one step
// back from the rules.
TEST_F(WebViewTest, ShowsPagesAndFollowsTheirLinks) {
    EXPECT_THAT(load(server.url("/old")), ElementsAre("done " + server.url("/cup/")));
    // An empty script changes nothing, but the test waits for the answer of the page before it
    // compares the picture.
    web->evaluateAndWait("");
    expectPagePicture("web_page");
    EXPECT_THAT(tapLink("Register"), ElementsAre("script quiz://join?tid=7"));
    EXPECT_THAT(tapLink("The rules"), ElementsAre("done " + server.url("/rules?of=cup")));
    web->goBack();
    EXPECT_THAT(waitForEvents(), ElementsAre("done " + server.url("/cup/")));
    EXPECT_FALSE(web->canGoBack());
}

// Covers an error status without text, an endless redirection, an answer without content, a
// password request, and a redirection to a local file. The event contains the requested address in
// each case, even if the failure happens after a redirection. The last load checks that a
// successful page removes the message.
TEST_F(WebViewTest, ShowsAnErrorMessageWhenAPageCannotBeLoaded) {
    for (const auto& [target, words] : {std::pair{"/failed", "This page could not be loaded."},
                                        {"/circle", "This page could not be loaded."},
                                        {"/empty", "This page could not be loaded."},
                                        {"/password", "This page could not be loaded."},
                                        {"/local", "This page cannot be shown."}}) {
        EXPECT_THAT(load(server.url(target)), ElementsAre("failed " + server.url(target)));
        EXPECT_EQ(errorMessage(), words);
    }
    load(server.url("/cup/"));
    EXPECT_THAT(errorMessage(), IsEmpty());
}

// In the first part, the view has no earlier page, so an error must not leave anything to go back
// to. In the second part, the error comes after "/cup/", and one step back must restore that page
// and remove the message.
TEST_F(WebViewTest, ShowsAnErrorWhenAnEmptyPageReceivesNoMoreData) {
    web->setMaxSecondsWithoutProgress(1);
    for (const std::string target : {"/silent", "/unfinished"}) {
        EXPECT_THAT(load(server.url(target)), ElementsAre("failed " + server.url(target)));
        EXPECT_EQ(errorMessage(), "This page could not be loaded.");
        EXPECT_FALSE(web->canGoBack()) << "the back key must close " << target;
    }

    web->setMaxSecondsWithoutProgress(3);
    ASSERT_THAT(load(server.url("/cup/")), ElementsAre("done " + server.url("/cup/")));
    for (const std::string target : {"/silent", "/unfinished"}) {
        EXPECT_THAT(followLink(server.url(target)), ElementsAre("failed " + server.url(target)));
        web->goBack();
        // Waits for the address, not for an event. `events` is not cleared between the rounds, so
        // a late event from going back would make the next comparison fail.
        EXPECT_TRUE(waitUntil([this] { return web->url() == server.url("/cup/"); })) << "after " << target;
        EXPECT_THAT(errorMessage(), IsEmpty());
        EXPECT_FALSE(web->canGoBack());
    }
}

TEST_F(WebViewTest, ShowsTheTextOfAPageWhoseStyleSheetDoesNotArrive) {
    load(server.url("/cup/"));  // The start of the browser engine can take longer than the following limit.
    web->setMaxSecondsWithoutProgress(3);
    show("<link rel=stylesheet href=/silent><body style='background: #214444'>Here");
    // Color(33, 68, 68) is the background #214444 of the page: hexadecimal 21 is 33, and 44 is 68.
    // Seeing it proves that the page is drawn although its style sheet is still outstanding.
    EXPECT_TRUE(waitUntil([this] { return stage.drawScene().at(600, 700) == Color(33, 68, 68); }));
}

// Returns a page whose image never arrives. The engine draws a page with less text only after it has loaded completely.
std::string makePageWithoutItsImage() {
    // Repeats 10 characters 100 times, so the page has 1000 characters of text.
    std::string text;
    for (int i = 0; i < 100; ++i) text += "Be quick. ";
    return "<body style='background: #214444'>" + text + "<img src='/silent' width=50>";
}

TEST_F(WebViewTest, KeepsLoadingAPageThatIsSlowOrCanAlreadyBeRead) {
    load(server.url("/cup/"));  // The start of the browser engine can take longer than the following limit.
    web->setMaxSecondsWithoutProgress(3);
    setServedPage(makePageWithoutItsImage());
    web->load(server.url("/slow"));
    // Also stops at any event, so that a page that is given up fails the test quickly instead of
    // using up the whole waiting time.
    EXPECT_TRUE(waitUntil([this] { return stage.drawScene().at(600, 700) == Color(33, 68, 68) || !events.empty(); }));
    // The image never arrives, so the page can neither finish nor, after its text is readable, be
    // given up. Five seconds without an event exceed the limit of 3 seconds. The address has
    // already changed, although no "done" was reported.
    EXPECT_THAT(eventsWithin(std::chrono::seconds(5)), IsEmpty());
    EXPECT_EQ(web->url(), server.url("/slow"));
}

// WebKit reports no progress while it downloads a script.
TEST_F(WebViewTest, KeepsLoadingAPageWithASlowScript) {
    load(server.url("/cup/"));
    // The script needs 4 seconds, so the page would fail if the limit of 2 seconds applied to it.
    // show() itself checks that the page is loaded in the end.
    web->setMaxSecondsWithoutProgress(2);
    show("<script src=/script></script>Here");
}

// The page has no text of its own. What the player can read is in the frame, and the view must
// take it into account before it gives up an empty page.
TEST_F(WebViewTest, KeepsLoadingAPageWhoseContentIsInAFrame) {
    load(server.url("/cup/"));
    EXPECT_THAT(loadWithAMissingImage("<iframe src='/rules?of=cup'></iframe>"), IsEmpty());
}

TEST_F(WebViewTest, KeepsLoadingAPageThatOnlyShowsCssPictures) {
    load(server.url("/cup/"));
    EXPECT_THAT(loadWithAMissingImage("<body style='background: url(/cup/photo.jpg)'>"), IsEmpty());
}

// After an error, the player might send the form again.
TEST_F(WebViewTest, WaitsForTheAnswerToAFormWithoutATimeLimit) {
    load(server.url("/cup/"));
    web->setMaxSecondsWithoutProgress(2);
    for (const std::string target : {"/receipt", "/pay"}) {
        // While the answer is awaited, the page also loads something into its frame, as pages with
        // advertisements do. This second load must not bring back the time limit for the form,
        // whose answer takes 5 seconds. The timer makes the frame load after the form has been
        // sent.
        show("<form method=post action=" + target + " onsubmit='setTimeout(() => { ad.src = \"/rules\" })'>" +
             "<button>Pay</button></form><iframe id=ad></iframe>");
        EXPECT_THAT(tapLink("Pay"), ElementsAre("done " + server.url("/receipt"))) << target;
    }
}

// Otherwise the player might pay twice.
TEST_F(WebViewTest, ShowsTheAnswerToAFormEvenIfItHasAnErrorStatus) {
    // An answer with text is shown in spite of its status 402. The second answer has status 500
    // and nothing to read, so the view shows its own message instead.
    show("<form method=post action=/declined><button>Pay</button></form>");
    EXPECT_THAT(tapLink("Pay"), ElementsAre("done " + server.url("/declined")));
    EXPECT_EQ(web->evaluateAndWait("return document.body.innerText"), "Card declined");

    show("<form method=post action=/failed><button>Pay</button></form>");
    EXPECT_THAT(tapLink("Pay"), ElementsAre("failed " + server.url("/failed")));
    EXPECT_EQ(errorMessage(), "This page could not be loaded.");
    web->goBack();
    EXPECT_TRUE(waitUntil([this] { return web->url() == server.url("/page"); }));
}

// A page is not drawn while the game is in the background.
TEST_F(WebViewTest, KeepsLoadingAPageWhileTheGameIsInTheBackground) {
    load(server.url("/cup/"));
    director().enterBackground();
    // A failed expectation does not leave the test, so the game returns to the foreground in any
    // case.
    EXPECT_THAT(loadWithAMissingImage("<img src='/cup/photo.jpg'>"), IsEmpty());
    director().enterForeground();
}

// The same view loads the same address twice. Only the certificate setting changes in between, so
// the view must notice the new setting without being created again.
TEST_F(WebViewTest, TrustsTheCaCertificatesThatTheGameTrusts) {
    const std::string root = writableFolder() + "root_of_pages.pem";
    const WebServer safe([](WebServer::Connection& client) { client.respond("a"); }, root);
    EXPECT_THAT(load(safe.url("/")), ElementsAre("failed " + safe.url("/")));
    setCaCertificatesFile(root);
    EXPECT_THAT(load(safe.url("/")), ElementsAre("done " + safe.url("/")));
    setCaCertificatesFile("");
}

// A redirection must not send a command, because the game would attribute the command to the previous page.
TEST_F(WebViewTest, RejectsHttpRedirectionsToCommandUrls) {
    load(server.url("/cup/"));
    // The failure contains the command address, not the requested one. As the list must have
    // exactly one element, this also checks that no "script" event was sent. The view stays at the
    // previous page.
    EXPECT_THAT(load(server.url("/command")), ElementsAre(testing::StartsWith("failed quiz://join")));
    EXPECT_EQ(web->url(), server.url("/cup/"));
}

// These pages make the browser process fail. Each page is loaded once more, and the second failure leads to an error.
TEST_F(WebViewTest, ShowsAnErrorWhenAPageHangsOrRunsOutOfMemory) {
    for (const auto& [what, html] : {
             std::pair{"an endless script", "<script>for (;;);</script>"},
             {"more memory than there is",
              "<script>const all = []; for (;;) all.push(new Uint8Array(1e7).fill(1))</script>"},
         }) {
        setServedPage(html);
        EXPECT_THAT(load(server.url("/page")), ElementsAre("failed " + server.url("/page"))) << what;
        EXPECT_EQ(errorMessage(), "This page cannot be shown.") << what;
        // A hanging page must not hang the game: no single step may use 2 seconds of processor
        // time while the page is failing.
        EXPECT_LT(longestStep, 2) << what;
        EXPECT_FALSE(web->canGoBack()) << what;
    }
    // Two pages with two attempts each make four requests. A fifth would mean that the view tries
    // again after it has shown the error.
    EXPECT_THAT(server.requestedTargets(), ElementsAre("/page", "/page", "/page", "/page"));
}

// Without a time limit, the layout of this alert would keep the browser process from loading any other page.
TEST_F(WebViewTest, LoadsOtherPagesAfterAnAlertThatBlocksTheRenderer) {
    // The text has 10 million characters. The test expects this page to fail, and the view to be
    // usable for the next page at once.
    setServedPage("<script>alert('W '.repeat(5e6))</script>");
    EXPECT_THAT(load(server.url("/page")), ElementsAre("failed " + server.url("/page")));
    EXPECT_THAT(load(server.url("/cup/")), ElementsAre("done " + server.url("/cup/")));
}

TEST_F(WebViewTest, CanGoBackWhileAPageHangs) {
    load(server.url("/cup/"));
    // The endless loop begins 100 ms after the page has loaded, so "done" can still be reported.
    // The test then sleeps for 300 ms, so that the page already hangs when the player goes back.
    setServedPage("<script>onload = () => setTimeout(() => { for (;;); }, 100)</script>");
    EXPECT_THAT(followLink(server.url("/page")), ElementsAre("done " + server.url("/page")));
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    web->goBack();
    EXPECT_THAT(waitForEvents(), ElementsAre("done " + server.url("/cup/")));
}

// This page redirects itself, and adds a history entry whenever the player goes back to it.
TEST_F(WebViewTest, PagesCannotPreventThePlayerFromGoingBack) {
    // Traced from "/page": the query is empty, so the page moves to "?on", which loads the same
    // script again with `times` at 0. Now there is a query, so it adds the entry "?held1". Each
    // click and each step back adds another one: "?held2", "?held3" and so on.
    setServedPage(R"(<script>
        let times = 0;
        const stay = () => history.pushState(0, '', '?held' + ++times);
        onclick = onpopstate = stay;
        onload = () => setTimeout(() => location.search ? stay() : location.href = '?on', 100);
    </script>)");
    const auto isHeld = [this](const std::string& times) {
        return waitUntil([&] { return web->url().ends_with("?held" + times); });
    };
    web->load(server.url("/page"));
    ASSERT_TRUE(isHeld("1"));
    // The page has made several history entries, but the player has not touched it. Such entries
    // must not count for the back key.
    EXPECT_FALSE(web->canGoBack()) << "the back key must close this page";

    events.clear();
    EXPECT_THAT(followLink(server.url("/cup/")), ElementsAre("done " + server.url("/cup/")));
    followLink(server.url("/page"));
    ASSERT_TRUE(isHeld("1"));
    // The redirection and the reload of the page have reported events that do not matter here.
    // They are removed, so that the final comparison sees only the return to "/cup/".
    events.clear();
    stage.tap({320, 380});
    ASSERT_TRUE(isHeld("2"));
    director().input().onWheelTurned({320, 380}, 90);
    // The first step back only reaches an entry of the same page, which answers by adding
    // "?held3". The second one must skip the entries of this page and arrive at "/cup/".
    web->goBack();
    ASSERT_TRUE(isHeld("3"));
    web->goBack();
    EXPECT_THAT(waitForEvents(), ElementsAre("done " + server.url("/cup/")));
}

TEST_F(WebViewTest, ResizingDoesNotReloadThePage) {
    show("<style>@keyframes turn { to { background: blue } } body { animation: turn 1s infinite }</style>");
    for (int i = 0; i < 100; ++i) {
        // The remainder is taken before the subtraction, so the heights jump between 161 and 760:
        // 760 for i = 0, 723 for i = 1, and 731 for i = 17, where 629 % 600 is 29. The animation
        // keeps the page drawing while its size changes.
        web->setContentSize({640, static_cast<float>(760 - i * 37 % 600)});
        stage.step();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    web->evaluateAndWait("");
    EXPECT_EQ(server.requestedTargets().size(), 1) << "the page has been loaded again";
}

// The frame has a data URL of 300,000 characters, and the page then gives itself a query of
// 150,000. If such lengths broke the connection to the browser process, the page would be loaded
// again, which shows as a second request.
TEST_F(WebViewTest, DoesNotReloadAPageThatUsesVeryLongUrls) {
    show("<iframe src='data:text/html," + std::string(300'000, 'a') + "'></iframe>");
    web->evaluateAndWait("history.pushState(0, '', '?' + 'a'.repeat(150000))");
    EXPECT_EQ(web->evaluateAndWait("return document.querySelectorAll('iframe').length"), "1");
    EXPECT_EQ(server.requestedTargets().size(), 1) << "the page has been loaded again";
}

// "C.UTF-8" is a valid locale but not a valid language name. toLocaleString() throws an exception
// for an invalid name, so the view must offer the page a proper language nevertheless.
TEST_F(WebViewTest, PagesSeeAPhoneSizedScreenAndAValidLanguage) {
    setenv("LC_ALL", "C.UTF-8", true);
    show("");
    EXPECT_EQ(
        web->evaluateAndWait("return matchMedia('(min-device-width: 320px) and (max-device-width: 480px)').matches"),
        "true");
    EXPECT_EQ(web->evaluateAndWait("return (1234).toLocaleString(navigator.language)"), "1,234");
}

// Contains the HTML and CSS features that the game's web pages use. The <summary> elements have a plus sign instead of
// the usual triangle, because the size of the triangle depends on the version of the browser engine.
constexpr char kTypicalPage[] = R"(<!DOCTYPE html><meta name=viewport content="width=device-width"><style>
body { font-family: sans-serif; margin: 0 0 60px } main { max-width: 65ch; padding: 0 12px }
h2 { position: sticky; top: 0; background: #ffe08a; margin: 8px 0 }
nav { position: fixed; left: -300px; width: 280px; top: 0; bottom: 0; background: #214444; color: white }
dialog { background: red } .bar { position: fixed; bottom: 0; left: 0; right: 0; padding: 8px; background: #9444d6;
color: white } summary { list-style: inside '+ ' }</style><nav>Menu</nav><dialog>Sure?</dialog><main><h2>Rules</h2>
<p>Ten questions, asked one after the other, and each with four answers. The 1<sup>st</sup> wins H<sub>2</sub>O.
<p dir=rtl>שלום עולם, מרחבא</p><p dir=rtl>مرحبا بالعالم</p><p hidden>Hidden</p>
<details><summary>More</summary>Folded</details><details open><summary>Less</summary>Unfolded</details>
<h2>Your wish</h2><form><label><input type=checkbox checked> Yes</label> <label><input type=radio> No</label>
<input id=name placeholder="Your name" size=12><select id=cup><option>Winter<option>Summer</select>
<button>Send</button></form><img src="/moved.jpg" width=80></main><div class=bar>Play now</div>)";

TEST_F(WebViewTest, RendersATypicalHtmlPageLikeTheReferencePicture) {
    show(kTypicalPage);
    web->evaluateAndWait("");
    expectPagePicture("web_ordinary");
}

// The server's first address does not answer, as in a network with a broken IPv6 connection. Its queue of waiting
// connections is full.
TEST_F(WebViewTest, TriesTheNextServerAddressWhenTheFirstDoesNotRespond) {
    // The port follows the last colon, because the address also has a colon after "http".
    const std::string port = server.url("").substr(server.url("").rfind(':') + 1);
    sockaddr_in6 first{.sin6_family = AF_INET6, .sin6_addr = in6addr_loopback};
    first.sin6_port = htons(static_cast<std::uint16_t>(std::stoi(port)));
    const auto* address = reinterpret_cast<const sockaddr*>(&first);
    int sockets[4];
    // The sockets must not block, because the connections made below never complete in full, and
    // connect() would otherwise wait for them.
    for (int& each : sockets) each = socket(AF_INET6, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    bind(sockets[0], address, sizeof first);
    listen(sockets[0], 0);
    // The first socket listens on the same port as the web server, but on the IPv6 address. These
    // three connections fill its queue, and nobody accepts them. A further attempt gets no answer
    // at all, in contrast to a refused connection, which would be noticed at once.
    for (const int waiting : std::span(sockets).subspan(1)) connect(waiting, address, sizeof first);

    web->load("http://localhost:" + port + "/cup/");
    EXPECT_TRUE(waitUntil([this] { return !events.empty(); }));
    EXPECT_THAT(events, ElementsAre("done http://localhost:" + port + "/cup/"));
    for (const int each : sockets) close(each);
}

TEST_F(WebViewTest, UsesTheSystemProxyExceptForLocalServers) {
    const WebServer proxy([](WebServer::Connection& client) { client.respond("For " + client.target()); });
    const WebServer safe([](WebServer::Connection&) {}, writableFolder() + "root_without_proxy.pem");
    // Keeps the port and the path of the server but replaces its host name, so that the address is
    // not the one of the web server itself.
    const std::string safePage = "https://quiz.localhost" + safe.url("/").substr(safe.url("/").rfind(':'));
    // A running process keeps the environment it was started with. The browser processes are ended
    // before each change, so that the next page starts new ones with the new variables.
    killChildProcesses();
    setenv("http_proxy", proxy.url("").c_str(), true);
    EXPECT_THAT(load(safePage), ElementsAre("failed " + safePage));
    EXPECT_THAT(proxy.requestedTargets(), IsEmpty()) << "a proxy for http may not support https";
    unsetenv("http_proxy");

    killChildProcesses();
    // The scheme is cut off, so this also checks a proxy address that consists only of host and
    // port.
    setenv("ALL_PROXY", proxy.url("").substr(std::string("http://").size()).c_str(), true);
    // Names that end in ".example" are reserved and belong to no real server, so only the proxy
    // can answer. A browser sends the full address to a proxy, which is why the recorded target
    // contains the host.
    web->load("http://quiz.example/cup");
    EXPECT_THAT(waitForEvents(), ElementsAre("done http://quiz.example/cup"));
    EXPECT_THAT(proxy.requestedTargets(), Contains("http://quiz.example/cup"));
    show("");
    EXPECT_EQ(web->url(), server.url("/page")) << "a proxy would look for a local server on its own machine";
    unsetenv("ALL_PROXY");
    killChildProcesses();
}

// Programs cannot create files in "/proc", so a browser process that depends on its temporary
// folder would fail here. The processes are ended before and after, because each of them reads the
// variable from its own environment.
TEST_F(WebViewTest, LoadsPagesWithoutAWritableTemporaryFolder) {
    killChildProcesses();
    setenv("TMPDIR", "/proc", true);
    show("");
    unsetenv("TMPDIR");
    killChildProcesses();
}

// Nobody asks for a new load after the processes are ended. The second "done" must come from the
// view itself, which starts a new process and restores the page.
TEST_F(WebViewTest, ReloadsThePageWhenTheRendererIsKilled) {
    show("<iframe src='/rules?of=cup'></iframe>");
    for (const pid_t child : childrenOf(getpid())) {
        EXPECT_NE(getsid(child), getsid(0)) << "Ctrl+C would end the process before it has cleaned up";
    }
    killChildProcesses();
    EXPECT_THAT(waitForEvents(), ElementsAre("done " + server.url("/page")));
    EXPECT_EQ(web->url(), server.url("/page"));
}

TEST_F(WebViewTest, SendsAllCommandsToARendererThatIsBusyForSomeTime) {
    show("");
    const pid_t renderer = childrenOf(getpid()).at(0);
    // While the process is stopped, it reads nothing. The 2000 wheel events and the script must
    // therefore be kept somewhere until it continues. The title proves that the last command was
    // neither lost nor sent before its turn.
    kill(renderer, SIGSTOP);
    for (int i = 0; i < 2000; ++i) director().input().onWheelTurned({320, 380}, 1);
    web->evaluate("document.title = 'All received'");
    kill(renderer, SIGCONT);
    EXPECT_EQ(web->evaluateAndWait("return document.title"), "All received");
}

TEST_F(WebViewTest, EndsItsBrowserProcessesWhenClosedWhileLoading) {
    show("");
    // Counts the children of the first child process, so the number grows with the processes that
    // the browser engine starts for its pages.
    const auto processes = [] { return childrenOf(childrenOf(getpid()).at(0)).size(); };
    const std::size_t forOnePage = processes();
    for (int i = 0; i < 5; ++i) {
        // Replaces the view while its page is still loading. The new views have no handlers, so
        // they add nothing to `events`, and the test waits for the address instead.
        stage.show(web = create<WebView>());
        web->load(server.url("/page"));
        stage.step();
    }
    ASSERT_TRUE(waitUntil([&] { return !web->url().empty(); }));
    EXPECT_TRUE(waitUntil([&] { return processes() <= forOnePage; }))
        << processes() << " processes instead of " << forOnePage;
}

TEST_F(WebViewTest, DetectsWhetherAPageContainsFramesFromOtherServers) {
    const WebServer foreign([](WebServer::Connection& client) { client.respond("An advertisement"); });
    for (const auto& [html, hasForeignFrames] :
         {std::pair<std::string, bool>{"<iframe src='/rules?of=cup'></iframe>", false},
          {"<iframe src='" + foreign.url("/") + "'></iframe>", true}}) {
        show(html + "<a href='quiz://go'>Go</a>");
        EXPECT_THAT(tapLink("Go"), ElementsAre("script quiz://go"));
        EXPECT_EQ(web->hasForeignFrames(), hasForeignFrames) << html;
    }
    // The server still returns the content of the last round, which has a frame from the other
    // server. The view must find this out again after the page is restored, not remember the
    // answer for "/cup/".
    followLink(server.url("/cup/"));
    web->goBack();
    waitForEvents();
    EXPECT_THAT(tapLink("Go"), ElementsAre("script quiz://go"));
    EXPECT_TRUE(web->hasForeignFrames()) << "after going back";
}

// While the previous page is still loading, the current page can send a command. The game must attribute the command to
// the current page.
TEST_F(WebViewTest, AttributesACommandToThePageThatSentItWhileGoingBack) {
    // The page goes back 100 ms after it has loaded. "/once" does not answer its second request,
    // so this page stays visible, and 500 ms later its frame sends the command. The counter below
    // proves that the view was really going back at that moment.
    const WebServer foreign([](WebServer::Connection& client) {
        client.respond(R"(<iframe></iframe><script>onload = () => setTimeout(() => {
            history.back();
            setTimeout(() => document.querySelector('iframe').src = 'quiz://go', 500);
        }, 100)</script>)");
    });
    load(server.url("/once"));
    EXPECT_THAT(followLink(foreign.url("/")), ElementsAre("done " + foreign.url("/")));
    EXPECT_THAT(waitForEvents(), ElementsAre("script quiz://go"));
    EXPECT_EQ(onceRequestCount, 2);
    EXPECT_EQ(web->url(), foreign.url("/"));
}

TEST_F(WebViewTest, KeepsTheCurrentUrlUntilTheNextPageHasLoaded) {
    const WebServer foreign([this](WebServer::Connection& client) {
        // The new window's address never answers. The alert appears half a second later and still
        // belongs to the page with the button, so url() must not name the other page yet. Going
        // back then closes the alert.
        client.respond("<button onclick=\"window.open('" + server.url("/silent") +
                       "'); setTimeout(() => alert('Wait'), 500)\">Go</button>");
    });
    load(foreign.url("/"));
    stage.tap(findLink(*web, "Go").value());
    ASSERT_TRUE(waitUntil([this] { return isDialogShown(); }));
    EXPECT_EQ(web->url(), foreign.url("/"));
    web->goBack();
    ASSERT_TRUE(waitUntil([this] { return !isDialogShown(); }));
    EXPECT_EQ(web->url(), foreign.url("/"));
}

TEST_F(WebViewTest, ShowsAPageBeforeAllItsImagesHaveLoaded) {
    setServedPage(makePageWithoutItsImage());
    web->load(server.url("/page"));
    EXPECT_TRUE(waitUntil([this] { return stage.drawScene().at(600, 700) == Color(33, 68, 68); }));
    EXPECT_THAT(events, IsEmpty());
}

// WebKit downloads a video into a temporary file when it is going to download all of it.
bool isDownloadingVideo(pid_t process) {
    // With an error code, a process that has ended in the meantime gives an empty iteration
    // instead of an exception. The same applies to links that cannot be read.
    std::error_code none;
    for (const auto& file : std::filesystem::directory_iterator("/proc/" + std::to_string(process) + "/fd", none)) {
        if (read_symlink(file.path(), none).string().find("WebKit-Media") != std::string::npos) return true;
    }
    // The browser engine starts processes that start others, so the search goes down the whole
    // tree, beginning with the test itself.
    return std::ranges::any_of(childrenOf(process), isDownloadingVideo);
}

TEST_F(WebViewTest, DoesNotDownloadVideosBeforeTheyArePlayed) {
    for (const std::string attributes : {"", "autoplay", "autoplay preload=metadata", "autoplay preload=none"}) {
        // show() expects "done" although "/long.wav" never ends, so the outstanding video must not
        // hold up the page either.
        show("<video src=/long.wav " + attributes + ">");
        EXPECT_FALSE(isDownloadingVideo(getpid())) << attributes;
    }
}

TEST_F(WebViewTest, TextCanBeTypedIntoInputFields) {
    show(
        "<input id=name placeholder=Name><input type=submit value=Send onclick='document.title = name.value'>"
        "<input type=button value=Name onclick='document.getElementById(\"name\").focus()'>");
    stage.tap(findLink(*web, "Name").value());
    ASSERT_TRUE(waitUntil([] { return director().input().textInputTarget() != nullptr; }));
    stage.type("Zoë 星");
    // Must remove the whole last character, which has three bytes in UTF-8. "Zoë 星" becomes "Zoë
    // ", and the following digit makes it "Zoë 7".
    director().input().onEditKeyPressed(EditKey::Backspace);
    stage.type("7");
    EXPECT_TRUE(
        waitUntil([this] { return web->evaluateAndWait("return document.getElementById('name').value") == "Zoë 7"; }));
}

TEST_F(WebViewTest, ShowsTheOptionsOfASelectFieldInAList) {
    show("<select id=cup style='width: 300px; height: 90px'><option>Winter<option>Summer<option>Autumn</select>");
    // Hits the select field: the page is 400 CSS pixels wide, so 0.3 is at 120. The height of 760
    // units is 475 CSS pixels, and 7 percent from the top is at about 33. The field covers 300 by
    // 90 behind the margin of the page.
    stage.tap(visibleSize().at(0.3f, 0.93f));
    const std::string list =
        "const row = [...document.querySelectorAll('div')].find(row => row.textContent == 'Summer');";
    ASSERT_TRUE(waitUntil([&] { return web->evaluateAndWait(list + "return !!row") == "true"; }));
    expectPagePicture("web_choices");
    web->evaluateAndWait(list + "row.click()");
    EXPECT_TRUE(
        waitUntil([this] { return web->evaluateAndWait("return document.getElementById('cup').value") == "Summer"; }));

    stage.tap(visibleSize().at(0.3f, 0.93f));
    // This page has no earlier one, so canGoBack() is true only because the list is open. The page
    // then moves on by itself without closing the list, and the following step back must lead to
    // the page, not be used up by the list.
    ASSERT_TRUE(waitUntil([this] { return web->canGoBack(); }));
    web->evaluateAndWait("location = '/cup/'");
    EXPECT_THAT(waitForEvents(), ElementsAre("done " + server.url("/cup/")));
    web->goBack();
    EXPECT_THAT(waitForEvents(), ElementsAre("done " + server.url("/page")))
        << "going back must not close the list, which has disappeared with its page";
}

// A page that is too wide is zoomed out until it fits. A width of "110vw" grows with each zoom, so such a page is
// zoomed out only once.
TEST_F(WebViewTest, ZoomsOutUntilAWidePageFits) {
    const auto expectWidth = [this](int wanted, const std::string& when) {
        // Waits until the page has been measured, zoomed out and drawn again.
        for (int i = 0; i < 5; ++i) web->evaluateAndWait("");
        EXPECT_NEAR(std::stoi(web->evaluateAndWait("return innerWidth")), wanted, 1) << when;
    };
    // The query is the width of the paragraph, without its question mark. "/page?600px" thus shows
    // a paragraph of 600px, and all widths can share one served page.
    setServedPage(R"(<body style="margin: 0"><script>
        document.write(`<p style="width: ${location.search.slice(1)}; background: #ffe08a">As wide as wanted</p>`);
    </script>)");
    load(server.url("/page?600px"));
    expectWidth(600, "the first page");
    // A narrow page has the normal width of 400. "110vw" is 1.1 times that, so 440 after one zoom.
    // "auto" between two wide pages checks that a page does not inherit the zoom of the previous
    // one. The two steps back below then pass "1000px" and "auto".
    for (const auto& [width, wanted] : {std::pair{"1000px", 1000}, {"auto", 400}, {"1000px", 1000}, {"110vw", 440}}) {
        followLink(server.url("/page?") + width);
        expectWidth(wanted, std::string(width) + " behind a link");
    }
    for (const int wanted : {1000, 400}) {
        web->goBack();
        waitForEvents();
        expectWidth(wanted, "the way back");
    }
}

TEST_F(WebViewTest, RestoresScrollPositionAndZoomWhenGoingBack) {
    setServedPage(R"(<body style="margin: 0"><script>
        document.write(`<p style="width: ${location.search.slice(1)}; height: 3000px">List</p><a href="/cup/">Cup</a>`);
    </script>)");
    const auto valueOf = [this](const std::string& property) {
        for (int i = 0; i < 5; ++i) web->evaluateAndWait("");  // the page is measured, shrunk, and drawn again
        return std::stof(web->evaluateAndWait("return " + property));
    };
    for (const char* width : {"1000px", "110vw"}) {
        load(server.url("/page?") + width);
        const float shownWidth = valueOf("innerWidth");
        const Vec2 cup = findLink(*web, "Cup").value();
        // Read after the link has been found, because the link is below a paragraph of 3000px, and
        // the page must have been scrolled to it before it can be tapped.
        const float position = valueOf("scrollY");
        stage.tap(cup);
        EXPECT_THAT(waitForEvents(), ElementsAre("done " + server.url("/cup/")));
        web->goBack();
        waitForEvents();
        EXPECT_NEAR(valueOf("scrollY"), position, 2) << width;
        EXPECT_NEAR(valueOf("innerWidth"), shownWidth, 1) << width;

        // The timer lets the script return its answer first. Otherwise the page could be replaced
        // while the test is still waiting for it.
        web->evaluateAndWait("setTimeout(() => location.replace('?auto'))");
        waitForEvents();
        EXPECT_NEAR(valueOf("innerWidth"), 400, 1) << "after a narrow page has replaced the page of width " << width;
    }
}

// The elements are used through their ids as global variables. The button stays disabled until a
// key is released in a filled name field. The 200 added options have their number as value, and
// the hundredth is selected at the start. The date field opens an empty window when it is clicked,
// which must not remove the form.
constexpr char kFormPage[] = R"(<style>input, select, button { display: block; width: 300px; height: 50px }</style>
<dialog id=form><input id=player onkeyup="send.disabled = !value"><input id=born type=date>
<select id=cup><option disabled>Choose<optgroup label=Cups><option>Winter<option>Summer</optgroup></select>
<button id=send disabled>Send</button></dialog><script>
form.showModal();
born.onclick = () => open('about:blank');
for (let i = 1; i <= 200; ++i) cup.add(new Option('Cup ' + i, i, false, i === 100));
send.onclick = () => confirm('Really?') && open('/rules?of=' + player.value + born.value + cup.value);
const choice = text => [...document.querySelectorAll('div')].find(row => row.textContent === text);
</script>)";

TEST_F(WebViewTest, FormsInHtmlDialogsCanBeFilledInAndSubmitted) {
    const auto isThere = [this](const std::string& part) { return web->evaluateAndWait("return !!" + part) == "true"; };
    // The page calculates a point 20 pixels inside of the element as a share of its visible size,
    // so that zoom and scale do not matter. Pages count from the top and the view from the bottom,
    // hence `1 - down`. An element below the visible part gives a share of 1 or more and is
    // reported.
    const auto tap = [this](const std::string& part) {
        std::istringstream place(web->evaluateAndWait("const box = " + part + R"(.getBoundingClientRect();
            return (box.left + 20) / innerWidth + ' ' + (box.top + 20) / innerHeight)"));
        float across = 0, down = 0;
        ASSERT_TRUE(place >> across >> down) << part;
        EXPECT_LT(down, 1) << part << " is not visible";
        stage.tap(web->toWorld(web->at(across, 1 - down)));
    };
    // Waits in two steps, because the page first moves its focus and the game learns only later
    // that text can be typed. Letters typed before that would be lost.
    const auto type = [&](const std::string& field, const std::string& text) {
        tap(field);
        ASSERT_TRUE(waitUntil([&] { return isThere("(document.activeElement === " + field + ")"); }));
        ASSERT_TRUE(waitUntil([] { return director().input().textInputTarget() != nullptr; }));
        stage.type(text);
        ASSERT_TRUE(waitUntil([&] { return web->evaluateAndWait("return " + field + ".value") == text; })) << field;
    };
    const auto openChoices = [&] {
        tap("cup");
        ASSERT_TRUE(waitUntil([&] { return isThere("choice('Cup 100')") && web->canGoBack(); }));
    };

    show(kFormPage);
    type("player", "zoe");
    type("born", "2001-12-31");
    openChoices();
    // While the list is open, the back key closes only the list. Afterwards canGoBack() is false
    // again, as this is the first page.
    web->goBack();
    ASSERT_TRUE(waitUntil([&] { return !isThere("choice('Cup 100')") && !web->canGoBack(); }));
    openChoices();
    tap("choice('Cup 100')");
    ASSERT_TRUE(waitUntil([&] { return !isThere("choice('Cup 100')"); }));
    openChoices();
    web->evaluateAndWait("choice('Choose').scrollIntoView()");
    // "Choose" is disabled and "Cups" is only the title of a group. Tapping them must neither
    // select anything nor close the list, because "Summer" has to be found in it afterwards.
    for (const char* text : {"Choose", "Cups", "Summer"}) tap("choice('" + std::string(text) + "')");
    ASSERT_TRUE(waitUntil([&] { return web->evaluateAndWait("return cup.value") == "Summer"; }));
    tap("send");
    ASSERT_TRUE(waitUntil([this] { return isDialogShown(); })) << "no confirmation is shown";
    stage.tap(visibleSize().at(0.69f, 0.38f));  // "OK"
    EXPECT_THAT(waitForEvents(), ElementsAre("done " + server.url("/rules?of=zoe2001-12-31Summer")));
}

// The page reports an invalid form each time the player tries to send it, but never while the player fills it in.
TEST_F(WebViewTest, ReportsInvalidFormFieldsOnlyWhenTheFormIsSubmitted) {
    show(R"x(<form action="/rules" oninput="checkValidity()"><input name=of required>
             <input name=mail type=email required><button>Send</button></form>)x");
    const Vec2 send = findLink(*web, "Send").value();
    // The first round finds the name empty and fills in "zoe". The second finds the mail empty and
    // also types "zoe", which is not a valid address. The third adds "@quiz" to it, so the last
    // tap sends "zoe@quiz". The check after each letter, in `oninput`, must stay silent.
    for (const char* text : {"zoe", "zoe", "@quiz"}) {
        stage.tap(send);
        ASSERT_TRUE(waitUntil([this] { return isDialogShown(); })) << "no message is shown before typing " << text;
        web->goBack();
        // After the message is closed, the invalid field must have the focus, because the test
        // types without tapping a field.
        ASSERT_TRUE(waitUntil([this] { return !isDialogShown() && director().input().textInputTarget(); }));
        stage.type(text);
    }
    stage.tap(send);
    EXPECT_THAT(waitForEvents(), ElementsAre("done " + server.url("/rules?of=zoe&mail=zoe%40quiz")));

    // A page can ask for the check by itself, and choose the words.
    show(R"x(<form novalidate onsubmit="reportValidity(); return false"><input required oninvalid="setCustomValidity(
             'Please type your name. The other players at your table will see it.')"><button>Send)x");
    stage.tap(findLink(*web, "Send").value());
    ASSERT_TRUE(waitUntil([this] { return isDialogShown(); }));
    expectPagePicture("web_dialog");
    web->goBack();
    ASSERT_TRUE(waitUntil([this] { return !isDialogShown(); }));

    show(R"x(<form novalidate onsubmit="checkValidity() || elements[0].focus();
             setTimeout(() => location = 'quiz://checked', 100); return false"><input required><button>Send)x");
    stage.tap(findLink(*web, "Send").value());
    // The command after 100 ms marks the end of the check. Waiting for either result avoids a
    // fixed pause when no dialog appears.
    ASSERT_TRUE(waitUntil([this] { return isDialogShown() || !events.empty(); }));
    EXPECT_FALSE(isDialogShown()) << "this page reports the error itself";

    // Removes the command of the previous page, since show() expects exactly one event.
    events.clear();
    show(R"x(<input type=email oninput="reportValidity(); setTimeout(() => location = 'quiz://typed', 300)">
             <button onclick="document.querySelector('input').focus()">Write)x");
    stage.tap(findLink(*web, "Write").value());
    ASSERT_TRUE(waitUntil([] { return director().input().textInputTarget() != nullptr; }));
    stage.type("zoe");
    ASSERT_TRUE(waitUntil([this] { return isDialogShown() || !events.empty(); }));
    EXPECT_FALSE(isDialogShown()) << "a dialog interrupts the player after each letter";
}

// The page checks a field when the player leaves it. The dialog takes the focus from the field, so the page then checks
// the field again.
TEST_F(WebViewTest, ShowsAFormErrorOnlyOnceAfterEachTouch) {
    show(R"x(<input type=email id=mail onblur="reportValidity()"><input id=other>
             <button onclick="mail.focus()">Write</button><button onclick="other.focus()">Next</button>)x");
    const Vec2 next = findLink(*web, "Next").value();
    stage.tap(findLink(*web, "Write").value());
    ASSERT_TRUE(waitUntil([] { return director().input().textInputTarget() != nullptr; }));
    stage.type("zoe");
    for (int touch = 0; touch < 2; ++touch) {
        stage.tap(next);
        ASSERT_TRUE(waitUntil([this] { return isDialogShown(); })) << "no error is shown after touch " << touch;
        web->goBack();
        ASSERT_TRUE(waitUntil([this] { return !isDialogShown(); }));
        // Watches for one more second, because a repeated error would come shortly after the
        // dialog is closed. The second round then checks that a new touch does show the error
        // again.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(1);
        ASSERT_TRUE(waitUntil([&] { return isDialogShown() || std::chrono::steady_clock::now() > end; }));
        ASSERT_FALSE(isDialogShown()) << "the same error is shown again";
    }
}

TEST_F(WebViewTest, ShowsJavaScriptAlertsThatDoNotDirectlyFollowATouch) {
    const auto closeAlert = [this] {
        ASSERT_TRUE(waitUntil([this] { return isDialogShown(); })) << "no alert is shown";
        stage.tap(visibleSize().at(0.5f, 0.38f));
    };
    setServedPage(
        R"x(<script>alert('Saved')</script><a href="#" onclick="fetch('/cup/').then(() => alert('In'))">Join</a>)x");
    // Must not wait for events here: the alert stops the page while it loads, so "done" comes only
    // after the alert is closed.
    web->load(server.url("/page"));
    closeAlert();
    EXPECT_THAT(waitForEvents(), ElementsAre("done " + server.url("/page")));
    stage.tap(findLink(*web, "Join").value());
    closeAlert();
}

TEST_F(WebViewTest, BackKeyClosesAConfirmationDialogButNotThePage) {
    show("<button onclick=\"confirm('Really?')\">Delete</button>");
    // Lengthens the address to more than 2000 characters without loading anything.
    web->evaluateAndWait("history.replaceState(0, '', '?uid=' + 'a'.repeat(2000))");
    for (const bool byBackKey : {true, false}) {
        stage.tap(findLink(*web, "Delete").value());
        ASSERT_TRUE(waitUntil([this] { return isDialogShown() && web->canGoBack(); }))
            << "the back key would close the page";
        // This point is at the left edge, at half the height. It must show the darkened page, not
        // a bright dialog that has grown with the address.
        EXPECT_LT(stage.drawScene().at(10, 380).r, 150) << "the long URL makes the dialog wider than the screen";
        byBackKey ? web->goBack() : stage.tap(visibleSize().at(0.69f, 0.38f));
        EXPECT_TRUE(waitUntil([this] { return !isDialogShown() && !web->canGoBack(); }));
    }
}

// Covers a form with its own target window, and a window that is opened only after a request has
// finished, so no longer directly in the click.
TEST_F(WebViewTest, OpensNewWindowsInTheSameView) {
    for (const std::string button :
         {R"x(<form action="/rules?of=cup" method=post target=_blank><button>Go</button></form>)x",
          R"x(<button onclick="fetch('/cup/').then(() => window.open('/rules?of=cup'))">Go</button>)x"}) {
        show(button);
        EXPECT_THAT(tapLink("Go"), ElementsAre("done " + server.url("/rules?of=cup"))) << button;
    }
}

TEST_F(WebViewTest, ScrollsWithTheFingerAndTheMouseWheel) {
    show("<body style='height: 9000px; background: linear-gradient(red, blue)'>");
    const auto scrolled = [this] { return std::stof(web->evaluateAndWait("return scrollY")); };
    // Begins with the wheel, because the page scrolls on for some time after a touch.
    director().input().onWheelTurned({320, 300}, 90);
    // The stage is 640 units wide and the page 400 CSS pixels, so one pixel is 1.6 units. Turning
    // the wheel by 90 units must scroll by 56.25.
    EXPECT_TRUE(waitUntil([&] { return std::abs(scrolled() - 90 / 1.6f) < 2; })) << scrolled();
    const float before = scrolled();
    stage.touch({320, 200});
    // Moves the finger by 400 units in 20 steps, which is 250 CSS pixels. The limit of 150 leaves
    // room for the part of the movement that passes before scrolling begins.
    for (int y = 220; y <= 600; y += 20) {
        stage.moveTouch({320, static_cast<float>(y)});
        stage.step(1.0f / 60);
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    stage.endTouch({320, 600});
    EXPECT_TRUE(waitUntil([&] { return scrolled() - before > 150; })) << scrolled() - before;
}

}  // namespace
}  // namespace engine
