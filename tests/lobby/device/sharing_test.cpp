#include "device/java_device.h"
#include "lobby/lobby_world.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

namespace {

class Sharing : public testing::Test {
protected:
    std::vector<std::string> callsOf(const std::string& method) {
        for (int round = 0; round < 3; ++round) {
            phone.waitUntilIdle();
            world.settle();
        }
        std::vector<std::string> calls = phone.takeCalls();
        std::erase_if(calls, [&](const std::string& call) { return !call.starts_with(method); });
        return calls;
    }
    // What the phone was asked to share.
    std::vector<std::string> tapAndShare(std::string_view button) {
        world.tap(button);
        return callsOf("ShareVia.share");
    }

    JavaDevice phone;
    LobbyWorld world;
};

TEST_F(Sharing, TheButtonOnTheRoadSharesTheServersInvitation) {
    EXPECT_THAT(tapAndShare("share.png"), ElementsAre(HasSubstr("Do you know more than I do?")));
}

TEST_F(Sharing, APartysButtonsPassItsCodeOnAndWorkAgainWhenTheSheetHasClosed) {
    world.goToParty();
    const auto hasCode = HasSubstr("message=" + world.house().person().party_code);
    for (int time = 0; time < 2; ++time) {
        EXPECT_THAT(tapAndShare("SHARE"), ElementsAre(hasCode));
        EXPECT_THAT(tapAndShare("WHATSAPP"), ElementsAre(AllOf(HasSubstr("shareViaWhatsApp"), hasCode)));
    }

    phone.setAnswer("ShareVia.shareViaWhatsApp", "5 missing");
    tapAndShare("WHATSAPP");
    EXPECT_TRUE(world.shows("Whatsapp is not installed."));
    world.run(2.5f);
    EXPECT_THAT(tapAndShare("WHATSAPP"), SizeIs(1));
}

TEST_F(Sharing, APartyIsHeardNearbyUntilItIsLeft) {
    world.goToParty();
    world.tap(*sight::findNode<engine::CheckBox>());
    EXPECT_THAT(callsOf("NearbyManager.publish"), ElementsAre(HasSubstr(world.house().person().party_code)));
    world.run(2.5f);

    world.tap(kBackButton);
    world.tap("Yes");
    EXPECT_THAT(callsOf("NearbyManager.stopPublish"), testing::Not(testing::IsEmpty()));
}

}  // namespace
