#include "app_world.h"

namespace {

using testing::ElementsAre;

std::string query(const std::string& name_space, const std::string& children) {
    return "<query xmlns='" + name_space + "'>" + children + "</query>";
}

TEST(PushListeners, EveryPushReachesItsHandlerAtEveryLogin) {
    const std::string table = "12@game.quiz.test";
    const struct {
        const char* name_space;
        const char* children;
        std::string heard;
    } pushes[] = {
        {"quobi:game:adminmessage", "<message>hi</message>", "OnAdminMessageReceived hi"},
        {"yarvel:iq:downloadcontent", "<data><url>u</url><tid>a</tid><ttl>9</ttl></data>",
         "OnContentDownloadReceived a"},
        {"yarvel:iq:updatemoney", "<money>5</money>", "OnPlayerUpdateMoneyReceived 5"},
        {"yarvel:iq:tableinfo", "<name>a</name>", "OnTableInformationReceived " + table + " a"},
        {"game:iq:producturls", "<product><productid>p</productid><url>a</url></product>",
         "OnProductIdUrlListReceived a"},
        {"yarvel:iq:playeradd", "<playerid>ben@quiz</playerid>", "OnNewPlayerJoined " + table + " ben@quiz"},
        {"yarvel:iq:question", "<question>Who?</question><prev_ans>me</prev_ans>",
         "OnQuestionReceived " + table + " Who?"},
        {"yarvel:iq:questionlist", "<question_list><question>Who?</question><prev_ans>me</prev_ans></question_list>",
         "OnQuestionListRecieved " + table + " Who?"},
        {"yarvel:iq:broadcast:achivement", "<id>a</id>", "OnAchievementUnlocked a"},
        {"quobi:game:paywallinfo", "<header_message1>a</header_message1>", "showPaywallPopUp a"},
        {"yarvel:iq:relearninggameplaypopupinfo", "<attempted>5</attempted>", "showRelearningPopUp 5"},
        {"yarvel:iq:broadcast:tourroundresult", "<tableid>12</tableid>", "OnTournamentRoundResultReceived 12"},
        {"yarvel:iq:broadcast:gameinfo", "<totalpot>90</totalpot>", "OnGameInfoReceived " + table + " 90"},
        {"yarvel:iq:processanswer", "<answer><player><playerid>ben</playerid></player></answer>",
         "OnAnswerResponseReceived " + table + " ben"},
        {"yarvel:iq:powerlist", "<powerup><id>50-50</id></powerup>", "onPowerUpListRecieved 50-50"},
        {"yarvel:iq:broadcast:tournamentprefetchimageurls", "<timetolieve>60</timetolieve>",
         "preDownloadTournamentQuestionImages 60"},
        {"yarvel:iq:broadcast:roundresult", "<claim><player/></claim><questionid>7</questionid>",
         "OnRoundResultReceived " + table + " 7"},
        {"yarvel:iq:broadcast:results", "<title>Winner</title>", "OnGameResultReceived " + table + " Winner"},
        {"yarvel:iq:broadcast:bidcategory", "<category><name>Art</name></category>",
         "OnBiddingCategoriesReceived " + table + " Art"},
        {"yarvel:iq:broadcast:received", "<bid><player><playerid>ben</playerid></player></bid>",
         "OnBidResponseReceived " + table + " ben"},
        {"yarvel:iq:broadcast:finalcategory", "<money>5</money>", "OnFinalCategoriesReceived " + table + " 5"},
        {"yarvel:iq:updateseat", "<leave>ben</leave>", "OnLeaveTableReceived " + table + " ben"},
        {"yarvel:iq:tableupdate", "<kill>bye</kill>", "OnTableUpdateReceived " + table + " bye"},
        {"yarvel:iq:imagelink", "<questionlink><questionid>7</questionid><url>u</url></questionlink>",
         "onQuestionURLReceieved 7"},
        {"yarvel:iq:invitation", "<table_id>12</table_id>", "onGameChallengeReceived 12"},
        {"yarvel:iq:broadcast:invitationreply", "<invitation_reply>yes</invitation_reply>",
         "onInvitationResponseReceived yes"},
        {"yarvel:iq:broadcast:setpartyconfig", "<party_name>a</party_name>", "onPartyConfigReceived " + table + " a"},
        {"yarvel:iq:broadcast:extendautogamestart", "<timetostart>60000</timetostart>",
         "onPartyStartTimeReceived " + table + " 60"},
        {"yarvel:iq:broadcast:activatepartyjoin", "<player>ben</player>", "onPlayerActivated " + table + " ben"},
        {"yarvel:iq:energyupdate", "<energy><name>a</name></energy>", "onEnergyInventoryReceived a"},
        {"yarvel:iq:powerupupdate", "<powerup><name>a</name></powerup>", "onPowerUPInventoryReceived a"},
        {"yarvel:iq:userexistence", "<message>a</message>", "onMigrationInfoReceived a"},
        {"yarvel:iq:paidregistration", "<tour_id>3</tour_id>", "onPaidTournamentInfoReceived 3"},
        {"rbz:iq:accountdeletion", "<message>a</message>", "onAccountDeleteRequested a"},
    };
    ASSERT_EQ(std::size(pushes), 34u);

    AppWorld world;
    for (int login = 0; login < 2; ++login) {
        practice::Player& player = world.logIn();
        for (const auto& push : pushes) {
            world.game.heard.clear();
            player.expectAcknowledgement(player.push(query(push.name_space, push.children), table));
            EXPECT_TRUE(world.untilHeard(push.heard))
                << push.heard << ", but " << testing::PrintToString(world.game.heard);
        }
        world.logOut();
    }
}

TEST(PushListeners, PrepareWhatTheGameWantsInAnotherForm) {
    AppWorld world;
    practice::Player& player = world.logIn();

    player.push(
        query("quobi:game:adminmessage",
              "<message>hi</message><type>alert</type><url>u</url><notification_timeout>5</notification_timeout>"
              "<today>2</today><loyalty_bonus><day>3</day><amount>30</amount></loyalty_bonus>"
              "<loyalty_bonus><day>1</day><amount>10</amount></loyalty_bonus>"
              "<alert><alertid>a</alertid></alert><alert><alertid>b</alertid></alert>"));
    ASSERT_TRUE(world.untilHeard("OnAdminMessageReceived hi"));
    const YarvelAdminMessageStruct& message = *world.game.admin_message;
    EXPECT_EQ(message.kind + message.url, "alertu");
    EXPECT_EQ(message.notificationTimeout, 5);
    EXPECT_EQ(message.loyaltyBonus.today, 2);
    ASSERT_EQ(message.loyaltyBonus.days.size(), 2u);
    EXPECT_EQ(message.loyaltyBonus.days[0].amount, 10);
    EXPECT_EQ(message.loyaltyBonus.days[1].amount, 30);
    ASSERT_EQ(message.alerts.size(), 2u);
    EXPECT_EQ(message.alerts[1].alertid, "b");

    // Only a table that closes is worth a word.
    player.push(query("yarvel:iq:tableupdate", "<seats>3</seats>"));
    player.push(query("yarvel:iq:playeradd",
                      "<playerid>ben@quiz</playerid><playername>Ben</playername><playermoney>5</playermoney>"
                      "<playerwrongq>2</playerwrongq><player_state>playing</player_state><total>3</total>"),
                "12@game.quiz.test");
    ASSERT_TRUE(world.untilHeard("OnNewPlayerJoined 12@game.quiz.test ben@quiz"));
    EXPECT_THAT(world.game.heard, testing::Not(testing::Contains(testing::HasSubstr("OnTableUpdateReceived"))));
    const CPPPlayerInfo& joined = *world.game.new_player;
    EXPECT_EQ(
        joined.playerName + joined.money + joined.statistics.wrongAnswers + joined.tablePlayerCount + joined.watching,
        "Ben523false");
    EXPECT_EQ(joined.status, STATUS_PLAYING);
}

}  // namespace
