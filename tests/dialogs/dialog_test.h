#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "controller/game_controller.h"
#include "screens/screen_world.h"

// A guest in a bare lobby, so that all that shows belongs to the dialogs.
class DialogTest : public testing::Test {
protected:
    static constexpr engine::Vec2 kOutside{4, 4};

    DialogTest() { world.start(); }

    GameController& game() { return world.game(); }
    bool isOpen(DialogSlot slot) { return game().findDialog(slot) != nullptr; }

    // Lets what is on its way come to rest.
    void look(const std::string& name) {
        world.run(0.7f);
        world.savePicture(name);
    }

    ScreenWorld world{{.plainLobby = true}};
};
