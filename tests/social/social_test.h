#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "controller/overlays/panels.h"
#include "controller/play/seat_manager.h"
#include "engine/device/settings.h"
#include "engine/engine.h"
#include "platform/settings_keys.h"
#include "screens/screen_world.h"
#include "session/jabber.h"
#include "session/main_app.h"

// Tests with a Facebook player in the real lobby. The three robots of the practice server are friends of this player.
class SocialTest : public testing::Test {
protected:
    void SetUp() override {
        world.logInWithFacebook();
        world.start();
        world.run(3);
        ASSERT_TRUE(game().me().isLoggedInViaFacebook());
    }

    GameController& game() { return world.game(); }
    practice::GameServer& gameServer() { return world.gameServer(); }

    bool isOpen(PanelKind kind) { return game().panels().isPanelOpen(kind); }
    void waitForAnimation() { world.run(0.6f); }
    // Taps a point beside all panels, above the road of the lobby.
    void tapOutside() { world.tapAt({5, 400}); }

    void joinParty() {
        game().seatManager().joinPublicTable("party", "1111");
        ASSERT_TRUE(world.waitFor("chatbtn.png"));
        world.run(2);
    }

    std::string portraitUrl(int number) {
        return gameServer().url("/art/person_" + std::to_string(number % 4) + ".png");
    }

    // The first names are short and long ones in several scripts. The others are numbered.
    static std::string nameOf(int number) {
        constexpr const char* kNames[] = {"anna",         "Maximiliane von Hohenstein", "Владимир Иванович", "李小龍",
                                          "محمد بن راشد", "WWWWWWWWWWWWWWWWWW",         "प्रिया शर्मा"};
        return number < std::ssize(kNames) ? kNames[number] : "Pal " + std::to_string(number);
    }
    static std::string jidOf(int number) { return "pal" + std::to_string(number) + "@quiz.example"; }

    // Returns the list row that shows this text.
    static engine::ListRow* findRow(std::string_view text) {
        engine::Node* node = on_screen::findText(text);
        while (node && !engine::as<engine::ListRow>(node)) node = node->parent();
        return engine::as<engine::ListRow>(node);
    }
    // Finds the row with this text. Returns its label or picture with the name `target`, or nullptr.
    static engine::Node* findInRow(std::string_view text, std::string_view target) {
        engine::ListRow* row = findRow(text);
        return row ? findVisible(*row, target) : nullptr;
    }

    // Waits for downloads, and saves a picture of the screen. Does nothing if QUIZ_PICTURES is not set.
    void savePicture(const std::string& name) {
        if (!std::getenv("QUIZ_PICTURES")) return;
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(400);
        EXPECT_TRUE(world.waitUntil([end] { return std::chrono::steady_clock::now() > end; }));
        world.savePicture(name);
    }

    ScreenWorld world;

private:
    static engine::Node* findVisible(engine::Node& node, std::string_view target) {
        if (!node.isVisible()) return nullptr;
        if (auto* label = engine::as<engine::Label>(&node); label && label->string() == target) return label;
        if (auto* sprite = engine::as<engine::Sprite>(&node); sprite && sprite->pictureName() == target) return sprite;
        for (const auto& child : node.children()) {
            if (engine::Node* found = findVisible(*child, target)) return found;
        }
        return nullptr;
    }
};
