#pragma once

#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <string_view>

#include "device/java_device.h"
#include "screens/screen_world.h"

// A walk through the real game on a phone, with a picture at each stop. Each test is one walk, from the launch on.
// When all of them have run, every kind of panel and dialog must have been in a picture.
class Tour : public testing::Test {
protected:
    static constexpr char kPlayButton[] = "yq_ui_main_playnow_text.png";
    static constexpr char kPartyButton[] = "yq_ui_main_playparty_text.png";

    static void TearDownTestSuite();

    void install(const practice::GameOptions& house = {});
    // Up to the game selection, with nothing in front of it.
    void arriveAsGuest(const practice::GameOptions& house = {});
    void arriveWithFriends();

    GameController& game() { return world->game(); }
    practice::Game& house() { return world->house(); }

    // These wait for `what` as ScreenWorld understands it, and end the walk when it does not come.
    void reach(std::string_view what);
    void tap(std::string_view what);
    // The picture is taken so many seconds later, when things have come to rest.
    void see(const std::string& name, std::string_view what, float seconds = 0.8f);

    void reachPage(std::string_view path);
    void seePage(const std::string& name, std::string_view path);
    void tapLink(std::string_view text);
    void goBack();
    void takePicture(const std::string& name);
    // An answer of the phone may lead to a question to the server, and that to another call.
    void settle();

    JavaDevice phone;
    std::optional<ScreenWorld> world;

private:
    void require(bool reached, std::string_view what) const;
};
