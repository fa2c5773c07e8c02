#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "engine/pictures/sprite.h"
#include "screens/screen_world.h"
#include "session/jabber.h"

// Tests dialogs with a guest in an empty lobby, so that only the dialogs are visible.
class DialogTest : public testing::Test {
protected:
    static constexpr engine::Vec2 kOutside{4, 4};
    static constexpr char kOffline[] = "Check your internet connection";

    DialogTest() { world.start(); }

    GameController& game() { return world.game(); }
    practice::GameServer& gameServer() { return world.gameServer(); }
    bool isOpen(DialogSlot slot) { return game().dialogs().findDialog(slot) != nullptr; }

    // Returns the URL of one of the server's pictures.
    std::string artUrl(const std::string& name) { return gameServer().url("/art/" + name); }
    // Returns the visible pictures that have no name, which are the downloaded ones.
    static std::vector<engine::Node*> downloadedPictures() {
        std::vector<engine::Node*> pictures = on_screen::findPictures("");
        std::erase_if(pictures, [](engine::Node* node) { return !engine::as<engine::Sprite>(node); });
        return pictures;
    }

    // Waits until the animations have ended, and saves a picture of the screen.
    void waitAndSavePicture(const std::string& name) {
        world.run(0.7f);
        world.savePicture(name);
    }

    // Simulates the loss of the network, and closes the dialog about it. The session still logs in again. The function
    // waits for that login, because the login would close any later dialog.
    void goOffline() {
        const auto isLoggedOut = std::make_shared<bool>(false);
        game().me().SignalLoggedOut.connect([isLoggedOut] { *isLoggedOut = true; });
        world.setNetwork(false);
        ASSERT_TRUE(world.waitUntil([&] { return *isLoggedOut && game().me().isLoggedIn(); }));
        world.processUntilIdle();
        game().dialogs().removeInputDialog();
    }

    ScreenWorld world{{.hasEmptyLobby = true}};
};
