#include "session/app_world.h"

#include "device/java_device.h"
#include "platform/device/device_helper.h"
#include "platform/text/md5.h"
#include "talk/base64.h"

namespace {

using testing::Contains;
using testing::HasSubstr;

TEST(MainAppOnTheDevice, TakesAPurchaseFromTheStoreToTheServerAndBack) {
    quobi::DeviceHelper::destruct();
    JavaDevice device;
    device.setAnswer("Helper.getAndroidId", "fedcba9876543210");
    AppWorld world;
    world.server.on("game:iq:productlist",
                    "<query xmlns='game:iq:productlist'><productid value='100'>coins</productid></query>");
    practice::Player& player = world.logIn();
    EXPECT_EQ(player.login().user, quobi::md5("fedcba9876543210"));
    EXPECT_EQ(player.login().password, "fedcba9876543210");
    ASSERT_TRUE(world.untilHeard("OnGetProductListSuccess"));
    EXPECT_EQ(world.game.products->products.at(0).price, "1.00");

    world.app->GetJabber().purchases().PurchaseProduct("coins");
    const practice::Element request = player.expect("quobi:iq:payment");
    EXPECT_TRUE(world.hears("OnPurchaseSuccess coins"));
    EXPECT_EQ(request["query"]["deviceid_secondary"].text, "fedcba9876543210");
    const std::string token = request["query"]["token"].text;
    const std::string purchase = talk_base::Base64Decode(token, talk_base::Base64Mode::Lax).bytes;
    EXPECT_THAT(purchase, HasSubstr(world.app->GetJabber().GetMyJid().Str()));
    EXPECT_EQ(PurchaseStore().OpenReceipts().at(0).buyer, world.app->GetJabber().GetMyJid().BareJid().Str());

    device.takeCalls();
    player.answer(request, "<query xmlns='quobi:iq:payment'><token>" + token + "</token><signature>" +
                               request["query"]["signature"].text + "</signature></query>");
    ASSERT_TRUE(world.until([] { return PurchaseStore().OpenReceipts().empty(); }));
    device.waitUntilIdle();
    EXPECT_THAT(device.takeCalls(), Contains(HasSubstr("IAPGooglePlay.consumeProduct({originaljson=" + purchase)));
}

}  // namespace
