#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/device/links.h"
#include "engine/sound/audio.h"
#include "screens/sight.h"
#include "world/game_world.h"

// The game as a player meets it: the real screens in a GameWorld, tapped and read by what they show.
//
//     ScreenWorld world;
//     world.start();  // through the splash into the lobby
//     world.tap("setting.png");
//     world.tap("FAQ");
//     EXPECT_TRUE(world.waitFor("Questions"));
//     world.savePicture("faq");
//
// `what` is a picture's name when it ends in ".png", and else a label's text or a part of it; sight.h has more ways to
// look. QUIZ_PICTURES=folder saves the pictures, and QUIZ_SCREEN=tall plays on a tall phone. At its end the test fails
// if a picture, font or sound was missing.
class ScreenWorld : public GameWorld {
public:
    struct Options {
        practice::GameOptions house;
        // A bare sky in place of that scene, which leaves the test alone with what it puts there.
        bool plainLobby = false;
        bool plainPlay = false;
        engine::Size screen = sight::chosenScreen();
        std::function<std::unique_ptr<engine::View>()> view;  // in place of one that draws only when asked
        bool lockstep = false;
    };

    ScreenWorld() : ScreenWorld(Options{}) {}
    explicit ScreenWorld(const Options& options);
    ~ScreenWorld();

    bool shows(std::string_view what) const { return sight::find(what) != nullptr; }
    // For EXPECT_THAT, and for the message of a failure.
    std::vector<std::string> texts() const { return sight::texts(); }
    // While game time passes.
    [[nodiscard]] bool waitFor(std::string_view what, float atMostSeconds = 60);

    // A dialog or panel that has just come takes no tap at first. This waits for it, as the player does who reads it.
    void awaitNewcomer();
    // After that, in its middle, so whatever lies over it gets the touch; a list is scrolled to it first. Fails the
    // test when it is not there. The game and the server settle.
    void tap(std::string_view what);
    void tap(const engine::Node& node);
    void tapAt(engine::Vec2 point);  // at once
    void pressBack();
    // Into the edit box that is being edited.
    void type(std::string_view text) { stage().type(text); }

    // On the main layer, for a widget or a panel by itself.
    template <typename T>
    engine::Ref<T> add(engine::Ref<T> node, int z = 0) {
        engine::mainLayer()->addChild(node, z);
        return node;
    }

    void savePicture(const std::string& name) const { sight::savePicture(name); }
    sight::Counts counts() const { return sight::counts(); }
    std::vector<std::string> missingFiles() const;
    // How often a sound with this in its name has been played: timesPlayed("ButtonTap").
    int timesPlayed(std::string_view sound) const;

    engine::SoundRecorder sounds;
    engine::LinkRecorder links;
};
