#pragma once

#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <string_view>

#include "device/java_device.h"
#include "screens/screen_world.h"

// Walks through the real game on a phone and takes a picture at each stop. Each test is one walk, which begins with the
// launch. After all walks, each kind of panel and dialog must have been in a picture.
class Tour : public testing::Test {
protected:
    static constexpr char kPlayButton[] = "yq_ui_main_playnow_text.png";
    static constexpr char kPartyButton[] = "yq_ui_main_playparty_text.png";

    static void TearDownTestSuite();

    void install(const practice::GameOptions& house = {});
    // Starts the game as a guest and waits for the game selection, with nothing in front of it.
    void arriveAsGuest(const practice::GameOptions& house = {});
    void arriveWithFriends();

    GameController& game() { return world->game(); }
    practice::Game& house() { return world->house(); }

    // These functions wait for a target, as ScreenWorld defines it. They end the test if the target does not appear.
    void reach(std::string_view what);
    void tap(std::string_view what);
    // Takes the picture this many seconds after the target has appeared, when all animations have ended.
    void see(const std::string& name, std::string_view what, float seconds = 0.8f);

    void reachPage(std::string_view path);
    void seePage(const std::string& name, std::string_view path);
    void tapLink(std::string_view text);
    void goBack();
    void takePicture(const std::string& name);
    // Waits for the phone and the server in turns, because an answer of the phone may cause a request to the server,
    // and the reply may cause another call of the phone.
    void settle();

    JavaDevice phone;
    std::optional<ScreenWorld> world;

private:
    void require(bool reached, std::string_view what) const;
};
