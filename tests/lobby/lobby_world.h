#pragma once

#include <gmock/gmock.h>

#include <algorithm>
#include <string>

#include "controller/economy/wallet.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/seat_manager.h"
#include "engine/device/protected_store.h"
#include "engine/device/settings.h"
#include "lobby/parallax_scene.h"
#include "platform/settings_keys.h"
#include "practice/server.h"
#include "screens/screen_world.h"
#include "table/yarvel_game.h"

inline constexpr char kPlayButton[] = "yq_ui_main_playnow_text.png";
inline constexpr char kPartyButton[] = "yq_ui_main_playparty_text.png";
inline constexpr char kBackButton[] = "backtolobbybtn.png";

inline std::string makeElement(const std::string& name, const std::string& content) {
    return "<" + name + ">" + content + "</" + name + ">";
}

// Starts the game and waits until the game selection is shown with all its buttons. Provides functions that lead from
// there to the other pages.
class LobbyWorld : public ScreenWorld {
public:
    // Tables without robots: nothing happens at them unless the test sends an event.
    static practice::GameOptions withoutRobots() { return {.gameplay = {.robot_count = 0}}; }

    // Saves a Google login, as if the player had signed in during an earlier run.
    static void saveGoogleLogin() {
        engine::settings().setText(keys::kLogin, keys::kGoogle);
        engine::settings().setText(keys::kGoogleUserId, "4711");
        engine::protectedStore().set(keys::kGoogleToken, "token");
    }

    explicit LobbyWorld(
        const practice::GameOptions& options = {}, void (*prepareSettings)() = [] {})
        : ScreenWorld({.serverOptions = options}) {
        // The guest has already been asked for a name.
        engine::settings().setBool(keys::kFirstTimeGuestUser, true);
        prepareSettings();
        start();
        game().dialogs().removePopupDialogsIfAny();
        run(1.2f);
    }

    static ParallaxScene& lobby() { return *engine::mainLayer<ParallaxScene>(); }
    // Counts all three cloud pictures, because the shape and the speed of each cloud are random.
    static int countClouds() {
        return countPictures("cloud1.png") + countPictures("cloud2.png") + countPictures("cloud3.png");
    }
    static int countPictures(const char* picture) { return static_cast<int>(on_screen::findPictures(picture).size()); }
    int countTexts(const std::string& text) const { return static_cast<int>(std::ranges::count(texts(), text)); }
    int requestCount(const char* topic) { return static_cast<int>(gameServer().receivedStanzas(topic).size()); }
    std::int64_t shownCoins() { return game().wallet().getMoneyInInt(); }

    void goToMatchMaking() {
        tap(kPlayButton);
        ASSERT_TRUE(waitFor("FINDING PLAYERS"));
        run(0.6f);
    }
    void goToBidding() {
        tap(kPlayButton);
        ASSERT_TRUE(waitFor("BID NOW"));
        run(0.4f);
    }
    // Creates a new party if no code is given.
    void goToParty(const std::string& code = "") {
        game().seatManager().joinPublicTable("party", code);
        ASSERT_TRUE(waitFor("FINDING FRIENDS"));
        run(0.4f);
    }

    // Sends a push from the player's table.
    void pushFromTable(const std::string& topic, const std::string& fields) {
        gameServer().push("yarvel:iq:" + topic, fields);
        processUntilIdle();
    }
    static std::string idOf(const std::string& name) { return name + "@elsewhere.test"; }
    void addPlayer(const std::string& name) {
        pushFromTable("playeradd", makeElement("playerid", idOf(name)) + makeElement("playername", name) +
                                       makeElement("playermoney", "1200") + makeElement("player_state", "playing"));
    }
    void removePlayer(const std::string& name) { pushFromTable("updateseat", makeElement("leave", idOf(name))); }
};
