#include <gmock/gmock.h>

#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "device/java_device.h"
#include "engine/web/web_view.h"
#include "platform/deployment.h"
#include "screens/screen_world.h"
#include "widgets/web/web_view_layer.h"

namespace {

TEST(GooglePlayer, HasAPictureWhoseAddressWithTheSignInTokenOnlyTheGamesOwnPagesGet) {
    JavaDevice phone;
    ScreenWorld world({.plainLobby = true});
    const engine::OfflinePages pages;
    world.start();
    quobi::deployment().set("pages", "tournaments", "https://cups.quiz.test/");
    world.game().dialogs().showloginDialog(false, "");
    world.tap("Login With Google");
    ASSERT_TRUE(world.runUntil([&] {
        phone.waitUntilIdle();
        return world.game().me().isLoggedIn() && world.game().me().isLoggedInViaGoogle();
    }));

    for (const auto& [address, isOwn] :
         {std::pair{"https://cups.quiz.test/today", true}, {"https://evil.test/", false}}) {
        openWebView(address, "");
        world.settle();
        auto& page = *sight::findNode<engine::WebView>();
        page.load("yarveltournamentinfo://vcard_me?uid=1");
        world.settle();
        std::string heard;
        for (const auto& script : page.scripts()) heard += script.text;
        EXPECT_EQ(heard.find("access_token=") != std::string::npos, isOwn) << address << " heard " << heard;
        world.pressBack();
    }
}

}  // namespace
