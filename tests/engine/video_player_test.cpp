/*
 * Tests the video player from outside, by the colour in the middle of the drawn picture and by the
 * callback at the end of a video. The fixture puts the player over an empty scene and steps the
 * stage until a condition holds, while the callback counts the ends and keeps the watched time.
 * Green in the middle means that the video is visible, which most tests await before they disturb
 * it.
 */
#include "engine/web/video_player.h"

#include <thread>

#include "drawing/drawn_stage.h"
#include "engine/sound/audio.h"
#include "engine/web/web_view.h"
#include "support/child_processes.h"
#include "support/step_until.h"
#include "support/web_server.h"

namespace engine {
namespace {

using namespace std::chrono_literals;

struct VideoPlayerTest : testing::Test {
    void play(const std::string& file) {
        stage.show(create<Node>());
        // The count goes on over several calls, so tests that play in a loop set it back to zero
        // first.
        VideoPlayer::play(file, [this](std::optional<float> seconds) {
            ++endCount;
            watchedSeconds = seconds;
        });
    }
    bool waitUntil(const std::function<bool()>& condition) {
        return stepUntil(condition, [this] {
            // The game's time advances slowly, because a busy machine needs long to start the video.
            stage.step(0.001f);
            // A step lasts at least 10 ms but advances the game by 1 ms, so 10 real seconds are at
            // most one second of game time.
            std::this_thread::sleep_for(10ms);
        });
    }
    Color centerColor() {
        const Image picture = stage.drawScene();
        return picture.at(picture.width() / 2, picture.height() / 2);
    }

    DrawnStage stage{{320, 480}};
    int endCount = 0;
    std::optional<float> watchedSeconds;
};

TEST_F(VideoPlayerTest, ShowsTheVideoAndReportsTheWatchedTime) {
    play(TEST_DATA "/assets/green.webm");
    EXPECT_TRUE(waitUntil([this] { return centerColor().g > 200; }));
    EXPECT_EQ(endCount, 0);
    EXPECT_TRUE(waitUntil([this] { return endCount > 0; }));
    EXPECT_GT(watchedSeconds.value_or(0), 0);
    // The player must be gone after the end, not stay on its last picture.
    EXPECT_LT(centerColor().g, 200);
}

TEST_F(VideoPlayerTest, MutesTheGameAndAlsoTheVideoIfTheEffectsAreOff) {
    const SoundRecorder sounds;
    for (const float volume : {1, 0}) {
        setEffectsVolume(volume);
        play(TEST_DATA "/assets/green.webm");
        EXPECT_FALSE(sounds.isMuted()) << "the video has not begun yet";
        ASSERT_TRUE(waitUntil([this] { return centerColor().g > 200; }));
        EXPECT_TRUE(sounds.isMuted());
        // The player is the last child of the running scene, and its second child is the web view
        // with the video element. A change to this order breaks the tests that reach into the
        // page.
        const Ref<Node> player = director().runningScene()->children().back();
        const std::string muted =
            as<WebView>(player->children()[1])->evaluateAndWait("return String(document.querySelector('video').muted)");
        EXPECT_EQ(muted, volume > 0 ? "false" : "true");
        stage.releaseKey(kBackKey);
        EXPECT_FALSE(sounds.isMuted());
        // Muting must leave the volume that the player of the game has chosen as it was.
        EXPECT_EQ(effectsVolume(), volume);
    }
}

TEST_F(VideoPlayerTest, OtherWebPagesCannotReadTheVideoFile) {
    const WebServer server([](WebServer::Connection& client) { client.respond("A page"); });
    auto page = create<WebView>();
    page->setContentSize({100, 100});
    stage.show(page);
    page->load(server.url("/"));
    ASSERT_TRUE(waitUntil([&] { return !page->url().empty(); }));
    VideoPlayer::play(TEST_DATA "/assets/green.webm", [](std::optional<float>) {});
    stage.step();
    // Both outcomes of the fetch become a word, so a refusal is told apart from a script that
    // fails.
    EXPECT_EQ(page->evaluateAndWait("return fetch('video:file').then(() => 'read', () => 'refused')"), "refused");
}

TEST_F(VideoPlayerTest, CloseButtonEndsTheVideo) {
    play(TEST_DATA "/assets/green.webm");
    ASSERT_TRUE(waitUntil([this] { return centerColor().g > 200; }));
    stage.tap(visibleSize().at(1, 1) - Vec2{57, 57});
    EXPECT_TRUE(waitUntil([this] { return endCount == 1; }));
    // The fallback of 9 lets the check fail if no time was reported at all.
    EXPECT_LT(watchedSeconds.value_or(9), 0.2f) << "the video has ended by itself";
}

TEST_F(VideoPlayerTest, ReportsTheEndOfTheVideoOnceAfterTheBackKeyOrASceneChange) {
    play(TEST_DATA "/assets/green.webm");
    stage.step();
    stage.releaseKey(kBackKey);
    // The back key reports the end at once, without another step. The count of 2 further down
    // shows that neither end was reported twice.
    EXPECT_EQ(endCount, 1);
    play(TEST_DATA "/assets/green.webm");
    stage.show(create<Node>());
    stage.step();
    EXPECT_EQ(endCount, 2);
    // Zero means closed before anything was seen, unlike the missing value for a file that cannot
    // be played.
    EXPECT_EQ(watchedSeconds, 0.0f);
}

TEST_F(VideoPlayerTest, PausesWhileTheGameIsInTheBackground) {
    using Clock = std::chrono::steady_clock;
    // The phone is put away while the video is visible, while it loads, and shortly before it starts.
    for (const auto wait : {0ms, 300ms, 650ms}) {
        endCount = 0;
        play(TEST_DATA "/assets/green.webm");
        const auto begun = Clock::now();
        // A wait of 0 ms stands for the moment when the video is visible; the others are real time
        // since the start.
        ASSERT_TRUE(waitUntil([&] { return wait > 0ms ? Clock::now() - begun > wait : centerColor().g > 200; }));
        director().enterBackground();
        std::this_thread::sleep_for(5s);  // longer than the video
        stage.step();
        EXPECT_EQ(endCount, 0);
        director().enterForeground();
        const auto returned = Clock::now();
        EXPECT_TRUE(waitUntil([this] { return endCount == 1; }));
        // Had the video run on during the 5 seconds, its end would come almost at once after the
        // return.
        EXPECT_GT(Clock::now() - returned, 1s) << "the video has continued in the background";
    }
}

TEST_F(VideoPlayerTest, RestartsTheVideoWhenItsPageCrashesOrHangs) {
    for (const bool isKilled : {false, true}) {
        endCount = 0;
        play(TEST_DATA "/assets/green.webm");
        ASSERT_TRUE(waitUntil([this] { return centerColor().g > 200; }));
        const Ref<Node> player = director().runningScene()->children().back();
        // The endless script is started with evaluate, because evaluateAndWait would wait for a
        // result that never comes.
        isKilled ? killChildProcesses() : as<WebView>(player->children()[1])->evaluate("for (;;);");
        // The crash itself must not be reported as an end: the one call comes with a watched time.
        EXPECT_TRUE(waitUntil([this] { return endCount == 1; }));
        EXPECT_TRUE(watchedSeconds) << (isKilled ? "killed" : "hung");
    }
}

TEST_F(VideoPlayerTest, ReportsFilesThatCannotBePlayed) {
    // A file that is no video and a path that leads nowhere must both end with a call instead of
    // leaving the game waiting.
    for (const char* file : {TEST_DATA "/assets/coins.plist", "/nowhere.webm", ""}) {
        endCount = 0;
        play(file);
        EXPECT_TRUE(waitUntil([this] { return endCount == 1; })) << file;
        EXPECT_EQ(watchedSeconds, std::nullopt) << file;
    }
}

}  // namespace
}  // namespace engine
