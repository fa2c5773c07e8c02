// Tests that the game handles all kinds of pushes after each login.

#include <set>
#include <typeindex>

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
#include "scripted_table_test.h"
#include "session/main_app.h"

namespace {

// Sends one sample push for each type of record that has a handler and compares the text the
// handler receives. The sample list is built first, then the handlers are replaced, then the
// pushes are sent both before and after a new login.
class ServerPushes : public ScriptedTableTest {
protected:
    // One sample: the namespace and inner XML of the push, the function that installs the
    // recording handler, and the text that this handler should store.
    struct Push {
        const char* space;
        const char* fields;
        std::function<void()> listen;
        std::string expectedText;
    };
    // Returns a function that replaces the game's handler for this type of record. The new handler stores the text that
    // `read` returns.
    template <class Record>
    std::function<void()> makeListener(std::string (*read)(const Record&)) {
        // The type is noted as soon as the list of samples is built, not when the handler is
        // installed. The check for missing types can therefore run before any handler is replaced.
        listedRecords.insert(typeid(Record));
        // Nothing changes in the session until the returned function is called. It keeps `this`,
        // so it must not outlive the test.
        return [this, read] {
            world.session().push_handlers().HandlerFor<Record>() = [this, read](auto push) {
                // The text is overwritten and not appended, so it shows only the latest push of
                // whatever type.
                receivedText = read(*push);
            };
        };
    }
    void logInAgain() {
        // The count is taken before the logout. A larger count then proves that the request
        // belongs to the new login and not to the old one.
        const std::size_t before = requestCount("activetable");
        g_mainApp->DoLogoutMainApp(true);
        ASSERT_TRUE(world.runUntil([&] { return requestCount("activetable") > before; }));
        // The old connection has ended with the logout. Pushes sent through it would not reach the
        // game, so the pointer has to follow the new login.
        connection = &world.xmppServer().waitForLogin();
    }

    std::string receivedText;
    // The types that have a sample, compared below with the types the session can handle.
    std::set<std::type_index> listedRecords;
};

TEST_F(ServerPushes, ReachTheirHandlersAfterEveryLogin) {
    // Records that know their sender are expected to begin with the table's address. It does not
    // occur in the sample fields, so it must come from the push itself.
    const std::string table = std::string(kTable) + " ";
    // To add a push, add a row with the smallest XML that fills one field and a reader that
    // returns this field. The record type is spelled out because it cannot be deduced from a
    // lambda with an `auto` parameter. The lambda must not capture anything, since it is passed as
    // a plain function pointer. A row can also pin down a conversion: a start time of 60000 has to
    // arrive as 60, so the record holds a thousandth of the value sent.
    const Push pushes[] = {
        {"quobi:game:adminmessage", "<message>hi</message>",
         makeListener<YarvelAdminMessageInfo>([](auto& push) { return push.message; }), "hi"},
        {"yarvel:iq:downloadcontent", "<data><url>u</url><tid>a</tid><ttl>9</ttl></data>",
         makeListener<ContentDownloadStruct>([](auto& push) { return push.contents.at(0).tid; }), "a"},
        {"yarvel:iq:updatemoney", "<money>5</money>",
         makeListener<YarvelPlayerUpdateMoneyStruct>([](auto& push) { return push.money; }), "5"},
        {"yarvel:iq:tableinfo", "<name>a</name>",
         makeListener<YarvelTableInfoStruct>([](auto& push) { return push.tableJid + " " + push.name; }), table + "a"},
        {"game:iq:producturls", "<product><productid>p</productid><url>a</url></product>",
         makeListener<ProductIdUrlInfo>([](auto& push) { return push.products.at(0).url; }), "a"},
        {"yarvel:iq:playeradd", "<playerid>ben@quiz</playerid>",
         makeListener<YarvelPlayerStruct>([](auto& push) { return push.sender + " " + push.playerId; }),
         table + "ben@quiz"},
        {"yarvel:iq:question", "<question>Who?</question>",
         makeListener<YarvelQuestion>([](auto& push) { return push.sender + " " + push.question; }), table + "Who?"},
        {"yarvel:iq:questionlist", "<question_list><question>Who?</question><prev_ans>me</prev_ans></question_list>",
         makeListener<YarvelQuestionListStruct>([](auto& push) {
             const YarvelQuestion& question = push.questions.at(0);
             // The previous answer is added although the expected text ends with "Who?". The "me"
             // in the sample must therefore not reach the record.
             return question.sender + " " + question.question + question.previousAnswer;
         }),
         table + "Who?"},
        {"yarvel:iq:broadcast:achivement", "<id>a</id>",
         makeListener<AchievementsInfoStruct>([](auto& push) { return push.id; }), "a"},
        {"quobi:game:paywallinfo", "<header_message1>a</header_message1>",
         makeListener<PaywallInfoStruct>([](auto& push) { return push.header_message1; }), "a"},
        {"yarvel:iq:relearninggameplaypopupinfo", "<attempted>5</attempted>",
         makeListener<RelearningGameplayPopupStruct>([](auto& push) { return push.attempted; }), "5"},
        {"yarvel:iq:broadcast:tourroundresult", "<tableid>12</tableid>",
         makeListener<YarvelTournamentRoundResult>([](auto& push) { return push.tableId; }), "12"},
        {"yarvel:iq:broadcast:gameinfo", "<totalpot>90</totalpot>",
         makeListener<YarvelGameInfo>([](auto& push) { return push.sender + " " + push.totalPot; }), table + "90"},
        {"yarvel:iq:processanswer", "<answer><player><playerid>ben</playerid></player></answer>",
         makeListener<YarvelAnswer>([](auto& push) { return push.sender + " " + push.player.id; }), table + "ben"},
        {"yarvel:iq:powerlist", "<powerup><id>50-50</id></powerup>",
         makeListener<PowerUPListStruct>([](auto& push) { return push.powerUps.at(0).id; }), "50-50"},
        {"yarvel:iq:broadcast:tournamentprefetchimageurls", "<timetolieve>60</timetolieve>",
         makeListener<TournamentImageQuestionsUrlStruct>([](auto& push) { return push.timeToLiveSeconds; }), "60"},
        {"yarvel:iq:broadcast:roundresult", "<claim><player/></claim><questionid>7</questionid>",
         makeListener<YarvelRoundResultStruct>(
             [](auto& push) { return push.players.at(0).sender + " " + push.questionId; }),
         table + "7"},
        {"yarvel:iq:broadcast:results", "<title>Winner</title>",
         makeListener<YarvelGameResult>([](auto& push) { return push.sender + " " + push.title; }), table + "Winner"},
        {"yarvel:iq:broadcast:bidcategory", "<category><name>Art</name></category>",
         makeListener<YarvelBiddingCategory>([](auto& push) { return push.sender + " " + push.categories.at(0).name; }),
         table + "Art"},
        {"yarvel:iq:broadcast:received", "<bid><player><playerid>ben</playerid></player></bid>",
         makeListener<YarvelBidReceived>([](auto& push) { return push.sender + " " + push.player.id; }), table + "ben"},
        {"yarvel:iq:broadcast:finalcategory", "<money>5</money>",
         makeListener<YarvelFinalCategories>([](auto& push) { return push.sender + " " + push.money; }), table + "5"},
        {"yarvel:iq:updateseat", "<leave>ben</leave>",
         makeListener<SeatUpdate>([](auto& push) { return push.sender + " " + push.leave; }), table + "ben"},
        {"yarvel:iq:tableupdate", "<kill>bye</kill>",
         makeListener<YarvelTableUpdate>([](auto& push) { return push.sender + " " + push.message; }), table + "bye"},
        {"yarvel:iq:imagelink", "<questionlink><questionid>7</questionid><url>u</url></questionlink>",
         makeListener<QuestionURLStruct>([](auto& push) { return push.links.at(0).questionId; }), "7"},
        {"yarvel:iq:invitation", "<table_id>12</table_id>",
         makeListener<GameChallengeStruct>([](auto& push) { return push.tableId; }), "12"},
        {"yarvel:iq:broadcast:invitationreply", "<invitation_reply>yes</invitation_reply>",
         makeListener<InvitationResponseStruct>([](auto& push) { return push.reply; }), "yes"},
        {"yarvel:iq:broadcast:setpartyconfig", "<party_name>a</party_name>",
         makeListener<PartyConfigStruct>([](auto& push) { return push.sender + " " + push.partyName; }), table + "a"},
        {"yarvel:iq:broadcast:extendautogamestart", "<timetostart>60000</timetostart>",
         makeListener<ExtendPartyStartTimeStruct>([](auto& push) { return push.sender + " " + push.timeToStart; }),
         table + "60"},
        {"yarvel:iq:broadcast:activatepartyjoin", "<player>ben</player>",
         makeListener<ActivatePlayerStruct>([](auto& push) { return push.sender + " " + push.player; }), table + "ben"},
        {"yarvel:iq:energyupdate", "<energy><name>a</name></energy>",
         makeListener<EnergyInventoryStruct>([](auto& push) { return push.energies.at(0).name; }), "a"},
        {"yarvel:iq:powerupupdate", "<powerup><name>a</name></powerup>",
         makeListener<PowerUpInventoryStruct>([](auto& push) { return push.powerups.at(0).name; }), "a"},
        {"yarvel:iq:userexistence", "<message>a</message>",
         makeListener<UserMigrateStruct>([](auto& push) { return push.message; }), "a"},
        {"yarvel:iq:paidregistration", "<tour_id>3</tour_id>",
         makeListener<PaidTournamentStruct>([](auto& push) { return push.tour_id; }), "3"},
        {"quobi:game:deeplink", "<deeplink>a</deeplink>",
         makeListener<DeeplinkData>([](auto& push) { return push.link; }), "a"},
        {"quobi:game:contacts", "<friend><name>Ben</name></friend>",
         makeListener<FriendInfoStrct>([](auto& push) { return push.friends.at(0).name; }), "Ben"},
        {"quobi:game:adminmessage1", "<message>a</message>",
         makeListener<AdminMessageInfo>([](auto& push) { return push.message; }), "a"},
        {"game:iq:fbpost", "<post>a</post>", makeListener<std::string>([](auto& push) { return push; }), "a"},
        {"game:iq:analyticsparameters", "<level>7</level>",
         makeListener<AnalyticsParameter>([](auto& push) { return push.level; }), "7"},
        {"rbz:iq:accountdeletion", "<message>a</message>",
         makeListener<AccountDeletionRequest>([](auto& push) { return push.message2; }), "a"},
    };
    // Goes through the types that the session handles, so a new type of push without a row above
    // fails here by name. The reverse is not checked.
    for (const std::type_index& record : world.session().push_handlers().RecordTypes()) {
        EXPECT_TRUE(listedRecords.contains(record)) << "the list has no push with the record " << record.name();
    }

    // The handlers are installed only once, before the first round, and not again after the second
    // login. The second round therefore passes only if a new login keeps the handlers that are in
    // place.
    for (const Push& push : pushes) push.listen();
    // The first round uses the login of the fixture, and the second repeats the same pushes after
    // logging out and in.
    for (const bool again : {false, true}) {
        if (again) logInAgain();
        for (const Push& push : pushes) {
            // Several samples expect the same text, such as "a". Without clearing, a push that
            // reached no handler could pass with the text of the one before it.
            receivedText.clear();
            // All samples go out as if a table had sent them, even those whose record has no
            // sender. That is why the address can be expected wherever a reader includes it.
            pushFromTable(push.space, push.fields);
            EXPECT_EQ(receivedText, push.expectedText) << push.space;
        }
    }
}

TEST_F(ServerPushes, UnusedFieldsHaveNoEffect) {
    // The game needs a current table first, or the check after the update would have nothing to
    // keep.
    pushTableInfo("party");
    // The sample list closes a table with a `kill` element. This update has only a number of
    // seats, so the player must stay at the table.
    pushFromTable("yarvel:iq:tableupdate", "<seats>3</seats>");
    EXPECT_TRUE(game().table().isCurrentTable(kTable)) << "only an update that closes the table has an effect";

    pushFromTable("yarvel:iq:question", "<question>Who?</question><prev_ans>me</prev_ans>");
    // The two texts are joined so that one comparison covers both: the question must be there, and
    // the "me" that was sent along must not show up as the previous answer.
    EXPECT_EQ(model().question().questionText + model().question().previousAnswer, "Who?");
}

}  // namespace
