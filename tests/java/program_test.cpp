/*
 * Runs a complete game from the Java side. Creating the device loads the game through startGame,
 * and the Java "run" call then launches it; the game's first main-thread task shares a text and
 * ends the program. The game leaves its traces in two flags and, through the view's clipboard, in
 * a string of the test, which are checked once "run" has returned.
 */
#include <gtest/gtest.h>

#include "device/java_device.h"
#include "engine/core/main_thread.h"
#include "engine/scene/application.h"
#include "engine/scene/test_stage.h"
#include "java/java_call.h"
#include "java/plugin_manager.h"

using engine::JavaClass;

namespace {

bool isGameLoaded = false;
bool wasSentToBackground = false;

// Shares a text in its first frame, and then closes the application.
class Game : public engine::Application {
public:
    Game() { isGameLoaded = true; }
    ~Game() override { isGameLoaded = false; }
    bool onLaunch() override {
        wasSentToBackground = false;
        // The task is queued here, so onLaunch can return before the program is asked to close.
        engine::performOnMainThread([] {
            engine::loadPlugin("ShareVia")->call("shareViaWhatsApp", "Zoë 🎉");
            JavaClass::fromEnginePackage("app/AppActivity").call("closeApplication");
        });
        return true;
    }
    void onEnterBackground() override { wasSentToBackground = true; }
};

class ClipboardView : public engine::HeadlessView {
public:
    explicit ClipboardView(std::string& text) : HeadlessView({640, 960}), text_(text) {}
    void copyToClipboard(const std::string& text) override { text_ = text; }

private:
    std::string& text_;
};

TEST(JavaProgram, RunsTheGameAndDestroysItWhenTheGameEnds) {
    JavaDevice device;
    EXPECT_TRUE(isGameLoaded);
    // Declared before the stage, because the stage's view refers to this string until it is
    // destroyed.
    std::string copied;
    const engine::TestStage stage(std::make_unique<ClipboardView>(copied));
    EXPECT_EQ(JavaClass::fromEnginePackage("desktop/Engine").call<bool>("run"), true);
    EXPECT_TRUE(engine::director().hasProgramEnded());
    EXPECT_TRUE(wasSentToBackground) << "the next start would report a crash";
    EXPECT_EQ(copied, "Zoë 🎉");
    EXPECT_FALSE(isGameLoaded) << "the threads of the game would continue while the process ends";
    engine::unloadPlugin("ShareVia");
}

}  // namespace

// Called when the first test with a JavaDevice loads the game's library.
std::unique_ptr<engine::Application> startGame() { return std::make_unique<Game>(); }
