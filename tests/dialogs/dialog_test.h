#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "engine/pictures/sprite.h"
#include "screens/screen_world.h"
#include "session/jabber.h"

// A guest in a bare lobby, so that all that shows belongs to the dialogs.
class DialogTest : public testing::Test {
protected:
    static constexpr engine::Vec2 kOutside{4, 4};
    static constexpr char kOffline[] = "Check your internet connection";

    DialogTest() { world.start(); }

    GameController& game() { return world.game(); }
    practice::Game& house() { return world.house(); }
    bool isOpen(DialogSlot slot) { return game().dialogs().findDialog(slot) != nullptr; }

    // One of the server's pictures.
    std::string art(const std::string& name) { return house().address("/art/" + name); }
    // Those that show: a downloaded picture has no name.
    static std::vector<engine::Node*> downloadedPictures() {
        std::vector<engine::Node*> pictures = sight::findPictures("");
        std::erase_if(pictures, [](engine::Node* node) { return !engine::as<engine::Sprite>(node); });
        return pictures;
    }

    // Lets what is on its way come to rest.
    void look(const std::string& name) {
        world.run(0.7f);
        world.savePicture(name);
    }

    // Without the dialog that tells of it. The session logs in anew all the same, which would end a later one.
    void goOffline() {
        const auto isLoggedOut = std::make_shared<bool>(false);
        game().me().SignalLoggedOut.connect([isLoggedOut] { *isLoggedOut = true; });
        world.setNetwork(false);
        ASSERT_TRUE(world.until([&] { return *isLoggedOut && game().me().isLoggedIn(); }));
        world.settle();
        game().dialogs().removeInputDialog();
    }

    ScreenWorld world{{.plainLobby = true}};
};
