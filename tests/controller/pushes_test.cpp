// Tests that the game handles all kinds of pushes after each login.

#include "protocol/account/accounts.h"
#include "protocol/account/achievements.h"
#include "protocol/account/admin_messages.h"
#include "protocol/account/analytics.h"
#include "protocol/account/content.h"
#include "protocol/game/relearning.h"
#include "protocol/game/results.h"
#include "protocol/game/tables.h"
#include "protocol/game/tournaments.h"
#include "protocol/social/challenges.h"
#include "protocol/social/party.h"
#include "protocol/store/inventory.h"
#include "protocol/store/store.h"
#include "session/main_app.h"
#include "written_table.h"

namespace {

class Pushes : public WrittenTable {
protected:
    struct Push {
        const char* space;
        const char* fields;
        std::function<void()> listen;
        std::string heard;
    };
    // Returns a function that replaces the game's handler for this type of record. The new handler stores the text that
    // `read` returns.
    template <class Record>
    std::function<void()> as(std::string (*read)(const Record&)) {
        return [this, read] {
            world.session().pushes().handlerOf<Record>() = [this, read](auto push) { heard = read(*push); };
        };
    }
    void logInAgain() {
        const std::size_t before = asked("activetable");
        g_mainApp->DoLogoutMainApp(true);
        ASSERT_TRUE(world.runUntil([&] { return asked("activetable") > before; }));
        line = &world.server().player();
    }

    std::string heard;
};

TEST_F(Pushes, EachIsHeardAtEveryLogin) {
    const std::string table = std::string(kTable) + " ";
    const Push pushes[] = {
        {"quobi:game:adminmessage", "<message>hi</message>",
         as<YarvelAdminMessageInfo>([](auto& push) { return push.message; }), "hi"},
        {"yarvel:iq:downloadcontent", "<data><url>u</url><tid>a</tid><ttl>9</ttl></data>",
         as<ContentDownloadStruct>([](auto& push) { return push.contents.at(0).tid; }), "a"},
        {"yarvel:iq:updatemoney", "<money>5</money>",
         as<YarvelPlayerUpdateMoneyStruct>([](auto& push) { return push.money; }), "5"},
        {"yarvel:iq:tableinfo", "<name>a</name>",
         as<YarvelTableInfoStruct>([](auto& push) { return push.tableJid + " " + push.name; }), table + "a"},
        {"game:iq:producturls", "<product><productid>p</productid><url>a</url></product>",
         as<ProductIdUrlInfo>([](auto& push) { return push.products.at(0).url; }), "a"},
        {"yarvel:iq:playeradd", "<playerid>ben@quiz</playerid>",
         as<YarvelPlayerStruct>([](auto& push) { return push.sender + " " + push.playerId; }), table + "ben@quiz"},
        {"yarvel:iq:question", "<question>Who?</question>",
         as<YarvelQuestion>([](auto& push) { return push.sender + " " + push.question; }), table + "Who?"},
        {"yarvel:iq:questionlist", "<question_list><question>Who?</question><prev_ans>me</prev_ans></question_list>",
         as<YarvelQuestionListStruct>([](auto& push) {
             const YarvelQuestion& question = push.questions.at(0);
             return question.sender + " " + question.question + question.previousAnswer;
         }),
         table + "Who?"},
        {"yarvel:iq:broadcast:achivement", "<id>a</id>", as<AchievementsInfoStruct>([](auto& push) { return push.id; }),
         "a"},
        {"quobi:game:paywallinfo", "<header_message1>a</header_message1>",
         as<PaywallInfoStruct>([](auto& push) { return push.header_message1; }), "a"},
        {"yarvel:iq:relearninggameplaypopupinfo", "<attempted>5</attempted>",
         as<RelearningGameplayPopupStruct>([](auto& push) { return push.attempted; }), "5"},
        {"yarvel:iq:broadcast:tourroundresult", "<tableid>12</tableid>",
         as<YarvelTournamentRoundResult>([](auto& push) { return push.tableId; }), "12"},
        {"yarvel:iq:broadcast:gameinfo", "<totalpot>90</totalpot>",
         as<YarvelGameInfo>([](auto& push) { return push.sender + " " + push.totalPot; }), table + "90"},
        {"yarvel:iq:processanswer", "<answer><player><playerid>ben</playerid></player></answer>",
         as<YarvelAnswer>([](auto& push) { return push.sender + " " + push.player.id; }), table + "ben"},
        {"yarvel:iq:powerlist", "<powerup><id>50-50</id></powerup>",
         as<PowerUPListStruct>([](auto& push) { return push.powerUps.at(0).id; }), "50-50"},
        {"yarvel:iq:broadcast:tournamentprefetchimageurls", "<timetolieve>60</timetolieve>",
         as<TournamentImageQuestionsUrlStruct>([](auto& push) { return push.timeToLive; }), "60"},
        {"yarvel:iq:broadcast:roundresult", "<claim><player/></claim><questionid>7</questionid>",
         as<YarvelRoundResultStruct>([](auto& push) { return push.players.at(0).sender + " " + push.questionId; }),
         table + "7"},
        {"yarvel:iq:broadcast:results", "<title>Winner</title>",
         as<YarvelGameResult>([](auto& push) { return push.sender + " " + push.title; }), table + "Winner"},
        {"yarvel:iq:broadcast:bidcategory", "<category><name>Art</name></category>",
         as<YarvelBiddingCategory>([](auto& push) { return push.sender + " " + push.categories.at(0).name; }),
         table + "Art"},
        {"yarvel:iq:broadcast:received", "<bid><player><playerid>ben</playerid></player></bid>",
         as<YarvelBidReceived>([](auto& push) { return push.sender + " " + push.player.id; }), table + "ben"},
        {"yarvel:iq:broadcast:finalcategory", "<money>5</money>",
         as<YarvelFinalCategories>([](auto& push) { return push.sender + " " + push.money; }), table + "5"},
        {"yarvel:iq:updateseat", "<leave>ben</leave>",
         as<SeatUpdate>([](auto& push) { return push.sender + " " + push.leave; }), table + "ben"},
        {"yarvel:iq:tableupdate", "<kill>bye</kill>",
         as<YarvelTableUpdate>([](auto& push) { return push.sender + " " + push.message; }), table + "bye"},
        {"yarvel:iq:imagelink", "<questionlink><questionid>7</questionid><url>u</url></questionlink>",
         as<QuestionURLStruct>([](auto& push) { return push.links.at(0).questionId; }), "7"},
        {"yarvel:iq:invitation", "<table_id>12</table_id>",
         as<GameChallengeStruct>([](auto& push) { return push.tableId; }), "12"},
        {"yarvel:iq:broadcast:invitationreply", "<invitation_reply>yes</invitation_reply>",
         as<InvitationResponseStruct>([](auto& push) { return push.reply; }), "yes"},
        {"yarvel:iq:broadcast:setpartyconfig", "<party_name>a</party_name>",
         as<PartyConfigStruct>([](auto& push) { return push.sender + " " + push.partyName; }), table + "a"},
        {"yarvel:iq:broadcast:extendautogamestart", "<timetostart>60000</timetostart>",
         as<ExtendPartyStartTimeStruct>([](auto& push) { return push.sender + " " + push.timeToStart; }), table + "60"},
        {"yarvel:iq:broadcast:activatepartyjoin", "<player>ben</player>",
         as<ActivatePlayerStruct>([](auto& push) { return push.sender + " " + push.player; }), table + "ben"},
        {"yarvel:iq:energyupdate", "<energy><name>a</name></energy>",
         as<EnergyInventoryStruct>([](auto& push) { return push.energies.at(0).name; }), "a"},
        {"yarvel:iq:powerupupdate", "<powerup><name>a</name></powerup>",
         as<PowerUpInventoryStruct>([](auto& push) { return push.powerups.at(0).name; }), "a"},
        {"yarvel:iq:userexistence", "<message>a</message>",
         as<UserMigrateStruct>([](auto& push) { return push.message; }), "a"},
        {"yarvel:iq:paidregistration", "<tour_id>3</tour_id>",
         as<PaidTournamentStruct>([](auto& push) { return push.tour_id; }), "3"},
        {"quobi:game:deeplink", "<deeplink>a</deeplink>", as<DeeplinkData>([](auto& push) { return push.link; }), "a"},
        {"quobi:game:contacts", "<friend><name>Ben</name></friend>",
         as<FriendInfoStrct>([](auto& push) { return push.friends.at(0).name; }), "Ben"},
        {"quobi:game:adminmessage1", "<message>a</message>",
         as<AdminMessageInfo>([](auto& push) { return push.message; }), "a"},
        {"game:iq:fbpost", "<post>a</post>", as<std::string>([](auto& push) { return push; }), "a"},
        {"game:iq:analyticsparameters", "<level>7</level>",
         as<AnalyticsParameter>([](auto& push) { return push.level; }), "7"},
        {"rbz:iq:accountdeletion", "<message>a</message>",
         as<AccountDeletionRequest>([](auto& push) { return push.message2; }), "a"},
    };
    EXPECT_EQ(std::size(pushes), world.session().pushes().size()) << "a line of the table is not tried here";

    for (const Push& push : pushes) push.listen();
    for (const bool again : {false, true}) {
        if (again) logInAgain();
        for (const Push& push : pushes) {
            heard.clear();
            say(push.space, push.fields);
            EXPECT_EQ(heard, push.heard) << push.space;
        }
    }
}

TEST_F(Pushes, OnlyWhatTheGameWantsIsPassedOn) {
    describe("party");
    say("yarvel:iq:tableupdate", "<seats>3</seats>");
    EXPECT_TRUE(game().table().isCurrentTable(kTable)) << "only a table that closes is worth a word";

    say("yarvel:iq:question", "<question>Who?</question><prev_ans>me</prev_ans>");
    EXPECT_EQ(model().question().questionText + model().question().previousAnswer, "Who?");
}

}  // namespace
