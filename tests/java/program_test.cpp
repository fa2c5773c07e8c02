#include <gtest/gtest.h>

#include "device/java_device.h"
#include "engine/core/main_thread.h"
#include "engine/scene/application.h"
#include "engine/scene/stage.h"
#include "java/java_call.h"
#include "java/plugin_manager.h"

using engine::JavaClass;

namespace {

bool is_game_loaded = false;
bool has_heard_of_end = false;

// Shares a text in its first frame, and then closes the application.
class Game : public engine::Application {
public:
    Game() { is_game_loaded = true; }
    ~Game() override { is_game_loaded = false; }
    bool launched() override {
        has_heard_of_end = false;
        engine::performOnMainThread([] {
            engine::loadPlugin("ShareVia")->call("shareViaWhatsApp", "Zoë 🎉");
            JavaClass::ofEngine("app/AppActivity").call("closeApplication");
        });
        return true;
    }
    void toBackground() override { has_heard_of_end = true; }
};

class Clipboard : public engine::NoView {
public:
    explicit Clipboard(std::string& text) : NoView({640, 960}), text_(text) {}
    void copyToClipboard(const std::string& text) override { text_ = text; }

private:
    std::string& text_;
};

TEST(Program, RunsTheGameUntilItClosesAndThenEndsIt) {
    JavaDevice device;
    EXPECT_TRUE(is_game_loaded);
    std::string copied;
    const engine::Stage stage(std::make_unique<Clipboard>(copied));
    EXPECT_EQ(JavaClass::ofEngine("desktop/Engine").call<bool>("run"), true);
    EXPECT_TRUE(engine::director().hasEnded());
    EXPECT_TRUE(has_heard_of_end) << "the next start would take it for a crash";
    EXPECT_EQ(copied, "Zoë 🎉");
    EXPECT_FALSE(is_game_loaded) << "its threads would go on while the process ends";
    engine::unloadPlugin("ShareVia");
}

}  // namespace

// Called when the first test with a JavaDevice loads the game's library.
std::unique_ptr<engine::Application> startGame() { return std::make_unique<Game>(); }
