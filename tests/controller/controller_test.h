#pragma once

#include <gmock/gmock.h>

#include <string>

#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/panels.h"
#include "controller/play/seat_manager.h"
#include "controller/screens/scenes.h"
#include "engine/device/protected_store.h"
#include "engine/device/settings.h"
#include "platform/settings_keys.h"
#include "protocol/store/store.h"
#include "session/jabber.h"
#include "world/fake_screens.h"
#include "world/game_world.h"
#include "world/simulate_push.h"

// Creates a game that is not launched yet and has fake screens. Offers short names for the parts of the game.
//
// A file that tests several features gives its fixture one alias for each of them. So each suite has the name of the
// feature that it tests:
//
//     using Navigation = ControllerTest;
//     TEST_F(Navigation, BlockingNetworkQuestionCannotBeCancelled) {...}
class ControllerTest : public testing::Test {
protected:
    explicit ControllerTest(GameWorld::Options options = {}) : world(std::move(options)) {}

    GameController& game() { return world.game(); }
    FakeScreens& screens() { return world.screens(); }
    practice::GameServer& gameServer() { return world.gameServer(); }
    static engine::Settings& settings() { return engine::settings(); }

    std::size_t requestCount(const char* topic) { return gameServer().receivedStanzas(topic).size(); }
    std::string messageText() { return screens().dialogText(DialogSlot::Message); }
    std::string timedMessageText() { return screens().dialogText(DialogSlot::TimedMessage); }
    std::string dialogQuestion() { return screens().dialogText(DialogSlot::Input); }

    // Saves the settings that a Google sign-in in an earlier run would have left.
    static void saveGoogleLogin() {
        settings().setBool("FIRSTINSTALL", true);
        settings().setText("LoginKey", "google");
        settings().setText("GuestLoginKey", "");
        settings().setText("googleuserid", "4711");
        engine::protectedStore().set("googleauthtoken", "token");
    }

    bool isPanelOpen(PanelKind kind) { return game().panels().isPanelOpen(kind); }
    // Closes the panel as the player does.
    void closePanel(PanelKind kind) {
        Panel* panel = game().panels().findPanel(kind);
        ASSERT_TRUE(panel);
        panel->animateToShow(false);
    }

    // Joins a public table from the lobby.
    void joinPublicTable() {
        game().seatManager().joinPublicTable("public", "");
        ASSERT_TRUE(world.waitUntil([this] { return game().table().currentGame() != nullptr; }));
        world.processUntilIdle();
    }
    // Joins a public table and runs the game until the first question is open in the play scene.
    void playUntilFirstQuestion() {
        joinPublicTable();
        ASSERT_TRUE(world.runUntil([this] { return gameServer().currentQuestion().has_value(); }));
        game().navigation().showGamePlayScene();
        world.processUntilIdle();
    }
    // Adds the product that the practice server offers. Without Java, the device's store reports no prices.
    void addStoreProducts() {
        const ProductAndOfferInfoStruct stock{
            .products = {{.productId = "com.quobi.power.offer.small", .price = "$1"}}};
        world.session().purchases().SignalProductList(std::make_shared<ProductAndOfferInfoStruct>(stock));
    }
    void logInDuringSplash() {
        gameServer().interceptOnce("getgameconfig", nullptr);  // The splash stays open without the configuration.
        ASSERT_TRUE(world.waitUntil([this] { return game().me().isLoggedIn(); }));
        world.processUntilIdle();
        addStoreProducts();
    }

    GameWorld world;
};
