#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/device/links.h"
#include "engine/sound/audio.h"
#include "screens/on_screen.h"
#include "world/game_world.h"

// Runs the game with its real screens. Tests tap what a player sees, and check the visible texts and pictures.
//
//     ScreenWorld world;
//     world.start();  // shows the splash and opens the lobby
//     world.tap("setting.png");
//     world.tap("FAQ");
//     EXPECT_TRUE(world.waitFor("Questions"));
//     world.savePicture("faq");
//
// A target is the name of a picture if it ends in ".png". Otherwise it is the text of a label, or a part of that text.
// The functions in on_screen.h offer more searches.
//
// The environment variable QUIZ_PICTURES=folder saves the pictures, and QUIZ_SCREEN=tall selects a tall phone. The
// destructor fails the test if a picture, font or sound file was missing.
class ScreenWorld : public GameWorld {
public:
    struct Options {
        practice::GameOptions serverOptions;
        // Replaces this scene by an empty sky, so that a test can place its own nodes there.
        bool hasEmptyLobby = false;
        bool hasEmptyPlayScene = false;
        engine::Size screenSize = on_screen::screenSizeFromEnvironment();
        std::function<std::unique_ptr<engine::View>()> makeView;  // if empty, a view that draws only saved pictures
        bool lockstep = false;
    };

    ScreenWorld() : ScreenWorld(Options{}) {}
    explicit ScreenWorld(const Options& options);
    ~ScreenWorld();

    bool shows(std::string_view target) const { return on_screen::find(target) != nullptr; }
    // Returns all visible texts.
    std::vector<std::string> texts() const { return on_screen::texts(); }
    // Runs the game until the target is visible. Returns false if that takes longer than this time.
    [[nodiscard]] bool waitFor(std::string_view target, float maxSeconds = 60);

    // Waits until a dialog or panel that has just opened accepts taps. It ignores them at first.
    void waitUntilTapsAreAccepted();
    // Waits until taps are accepted, and taps the center of the target. Scrolls through lists to find the target. If
    // another node covers the target, that node gets the tap. Fails the test if the target is missing. Afterwards it
    // calls processUntilIdle().
    void tap(std::string_view target);
    void tap(const engine::Node& node);
    void tapAt(engine::Vec2 point);  // does not wait until taps are accepted
    void pressBack();
    // Types into the active edit box.
    void type(std::string_view text) { stage().type(text); }

    // Adds a node to the main layer, to test a single widget or panel.
    template <typename T>
    engine::Ref<T> add(engine::Ref<T> node, int z = 0) {
        engine::mainLayer()->addChild(node, z);
        return node;
    }

    void savePicture(const std::string& name) const { on_screen::savePicture(name); }
    on_screen::ObjectCounts countObjects() const { return on_screen::countObjects(); }
    std::vector<std::string> missingFiles() const;
    // Returns how often sounds with this text in their file name were played, for example playCount("ButtonTap").
    int playCount(std::string_view sound) const;

    engine::SoundRecorder sounds;
    engine::LinkRecorder links;
};
