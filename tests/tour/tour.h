#pragma once

#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <string_view>

#include "device/java_device.h"
#include "screens/screen_world.h"

// Plays the real game on a phone and takes pictures of its screens. Each test begins with the launch. After all tests,
// each kind of panel and dialog must have been in a picture.
class Tour : public testing::Test {
protected:
    static constexpr char kPlayButton[] = "yq_ui_main_playnow_text.png";
    static constexpr char kPartyButton[] = "yq_ui_main_playparty_text.png";

    static void TearDownTestSuite();

    void createWorld(const practice::GameOptions& serverOptions = {});
    // Starts the game as a guest and waits for the game selection, with nothing in front of it.
    void startAsGuest(const practice::GameOptions& serverOptions = {});
    void startWithFriends();

    GameController& game() { return world->game(); }
    practice::GameServer& gameServer() { return world->gameServer(); }

    // These functions wait for a target, as ScreenWorld defines it. They end the test if the target does not appear.
    void waitFor(std::string_view target);
    void tap(std::string_view target);
    // Takes the picture this many seconds after the target has appeared, when all animations have ended.
    void waitAndCapture(const std::string& name, std::string_view target, float seconds = 0.8f);

    void waitForPage(std::string_view path);
    void waitAndCapturePage(const std::string& name, std::string_view path);
    void tapLink(std::string_view text);
    void goBack();
    void takePicture(const std::string& name);
    // Waits for the phone and the server in turns, because an answer of the phone may cause a request to the server,
    // and the reply may cause another call of the phone.
    void processUntilIdle();

    JavaDevice phone;
    std::optional<ScreenWorld> world;

private:
    void require(bool isReached, std::string_view expectation) const;
};
