/*
 * Checks that a page opened in the game receives the player's access token only if it comes from
 * the game's own address. Two local servers deliver the same page, but only one is entered in the
 * configuration.
 */
#include <gmock/gmock.h>

#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "device/java_device.h"
#include "engine/device/files.h"
#include "platform/deployment_config.h"
#include "support/web_server.h"
#include "widgets/game_page.h"
#include "widgets/web/web_view_layer.h"

namespace {

TEST(GoogleLogin, AccessTokenIsSentOnlyToWebPagesOfTheGame) {
    JavaDevice phone;
    ScreenWorld world({.hasEmptyLobby = true});
    const auto serve = [](WebServer::Connection& client) { client.respond(kGamePage); };
    const std::string root = engine::writableFolder() + "root_of_pages.pem";
    const WebServer own(serve, root);
    const WebServer foreign(serve);
    world.start();
    world.game().dialogs().showloginDialog(false, "");
    world.tap("Login With Google");
    ASSERT_TRUE(world.runUntil([&] {
        // The login needs answers of the phone, so each attempt lets it finish its work first.
        phone.waitUntilIdle();
        return world.game().me().isLoggedIn() && world.game().me().isLoggedInViaGoogle();
    }));

    // Both entries must be set before the first page opens: the root for the server's certificate
    // and the address that makes it the game's own.
    quobi::deploymentConfig().set("server", "extra_roots", root);
    quobi::deploymentConfig().set("pages", "tournaments", own.url("/"));
    for (const auto& [address, isOwn] : {std::pair{own.url("/today"), true}, {foreign.url("/"), false}}) {
        openWebView(address, "");
        waitForPage(world, address);
        const std::string reply = sendCommandAndGetReply(world, "vcard_me?uid=1");
        EXPECT_EQ(reply.find("access_token=") != std::string::npos, isOwn) << address << " received " << reply;
        world.pressBack();
    }
}

}  // namespace
