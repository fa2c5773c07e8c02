/*
 * Sends client requests to a test server and compares the stanza, or the error text after a
 * refusal or a timeout, with literal texts. In the first two tests each expectation hands a
 * pointer to a task's method and that method's arguments to `requestText` or `errorTexts`, which
 * pass them on to `sendRequest`. `errorTexts` first takes the namespace from the query that was
 * sent, then sends the request anew for each form of rejection. The timeout test works without
 * these helpers, because it has to set a flag on the task before it starts and move the clock
 * itself.
 */
#include <algorithm>

#include "engine/device/device_clock.h"
#include "message_test.h"
#include "protocol/account/account_requests.h"
#include "protocol/account/config_requests.h"
#include "protocol/game/question_requests.h"
#include "protocol/game/table_requests.h"
#include "protocol/social/challenge_requests.h"
#include "protocol/social/leaderboard_requests.h"
#include "protocol/social/party_requests.h"
#include "protocol/social/player_requests.h"
#include "protocol/spare/content_download_task.h"
#include "protocol/store/inventory_requests.h"
#include "protocol/store/reward_requests.h"
#include "talk/clock.h"

using namespace game_tasks;

namespace {

// Tests the XML of all requests, and the error texts of rejected requests. The records that are made from replies are
// tested in replies_test.cpp.
class ClientRequests : public MessageTest {
protected:
    // The first argument is the pointer to the task's method, the others are the arguments of that
    // method. The result has the form "type recipient query", so one comparison covers all three
    // parts. The types are deduced, so an empty list must be passed with its type: `{}` alone
    // cannot be deduced.
    template <class... Request>
    std::string requestText(Request... request) {
        const auto asked = sendRequest(request...);
        std::string text = asked.typeAndRecipient + " " + asked.query;
        // With single quotes around the attribute values, the expected literals need no
        // backslashes. A double quote inside a value would be changed as well, so this comparison
        // cannot tell it from an apostrophe.
        std::replace(text.begin(), text.end(), '"', '\'');
        return text;
    }

    // Returns the error texts that the record contains when the server sends its reason next to the `query`, inside the
    // `query`, or not at all.
    template <class... Request>
    std::string errorTexts(Request... request) {
        // This first sending serves only to learn the namespace. The arguments are held by value
        // and are passed on as copies, so the same request can be sent again for each reply below.
        const std::string query = sendRequest(request...).query;
        // Cuts out the namespace attribute with its leading blank. From `<query
        // xmlns="yarvel:iq:achievement"/>` the inner call keeps the text up to and including the
        // second double quote, and `substr(6)` then drops `<query`, which leaves `
        // xmlns="yarvel:iq:achievement"`. This needs xmlns to be the first attribute. A query
        // without a double quote would give an empty text, and `substr(6)` would throw.
        const std::string name_space = query.substr(0, query.find('"', query.find('"') + 1) + 1).substr(6);
        // The element beside the query needs the namespace itself, while the one inside inherits
        // it from its parent. Both thus have the same qualified name and differ only in their
        // place.
        const std::string beside = "<error" + name_space + ">beside</error>";
        const std::string inside = "<query" + name_space + "><error>inside</error></query>";
        // Every reply belongs to a request of its own. C++ does not fix which operand of `+` is
        // evaluated first, so the three requests may be sent in any order, but the order of the
        // texts in the result is fixed.
        return sendRequest(request...).replyWithError(beside)->error + "|" +
               sendRequest(request...).replyWithError(inside)->error + "|" +
               sendRequest(request...).replyWithError("")->error;
    }
    // Expected result for requests that read the reason only beside the query: a reason inside it
    // counts as none, so the default text appears twice. For "Bid Error! Please try again" this
    // gives "beside|Bid Error! Please try again|Bid Error! Please try again".
    static std::string besideQueryOr(const std::string& defaultText) {
        return "beside|" + defaultText + "|" + defaultText;
    }
    // Expected result for requests that read the reason only inside the query and have no default
    // text: the first and the last part stay empty.
    static constexpr char kInsideQuery[] = "|inside|";

    // The recipients of the requests. `game` consists of a domain only, `table` also has a node
    // before the @, and both appear unchanged as the second word of `requestText`.
    const buzz::Jid game{"game.quiz.test"};
    const buzz::Jid table{"12@game.quiz.test"};
};

TEST_F(ClientRequests, SendTheXmlThatTheServerExpects) {
    // Must exist before the time request further down is sent, because that request writes the
    // current time into its query. The fraction .75 shows that the time is cut off and not
    // rounded, which would give 1700000001.
    const engine::TestClock clock(1'700'000'000.75);
    using Texts = std::vector<std::string>;

    EXPECT_EQ(requestText(&GetGameInvitationsTask::GetGameInvitations, game),
              "get game.quiz.test <query xmlns='yarvel:iq:invitations'/>");
    // The order of the child elements differs from the order of the arguments: the password
    // follows the answer, and the source comes before the name of the inviter.
    EXPECT_EQ(requestText(&GameChallengeReplyTask::ReplyGameChallenge, table, true, "key", "ben", "ingame"),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:invitereply'><accept>yes</accept>"
              "<table_invite_password>key</table_invite_password><source>ingame</source>"
              "<invitedfrom>ben</invitedfrom></query>");
    // Without a password its element is left out altogether and not sent empty.
    EXPECT_EQ(requestText(&GameChallengeReplyTask::ReplyGameChallenge, table, true, "", "ben", "ingame"),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:invitereply'><accept>yes</accept>"
              "<source>ingame</source><invitedfrom>ben</invitedfrom></query>");
    // A refusal is an empty query. Password, inviter and source are dropped even though they are
    // passed, and there is no `accept` element with another value.
    EXPECT_EQ(requestText(&GameChallengeReplyTask::ReplyGameChallenge, table, false, "key", "ben", "ingame"),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:invitereply'/>");
    // Each entry of the list becomes an element of its own, in the order of the list.
    EXPECT_EQ(requestText(&HeadToHeadChallengeListNotifierTask::sendOnlinePlayersList, game, Texts{"7", "8"}),
              "set game.quiz.test <query xmlns='yarvel:iq:get:playertableinfo'><playerid>7</playerid>"
              "<playerid>8</playerid></query>");

    EXPECT_EQ(requestText(&YarvelGetLeaderBoardTask::GetLeaderBoard, game),
              "get game.quiz.test <query xmlns='yarvel:iq:leaderboard'/>");
    EXPECT_EQ(requestText(&YarvelGetGlobalLeaderboardTask::GetGlobalLeaderBoard, game),
              "get game.quiz.test <query xmlns='yarvel:iq:globalleaderboard'/>");

    // This query is of type set although it asks for information, so the type cannot be inferred
    // from the name of a method.
    EXPECT_EQ(requestText(&GetPlayerInfoTask::GetPlayerInfo, table, "7"),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:playerinfo'><player>7</player></query>");
    EXPECT_EQ(requestText(&GetVcardForIdNotifierTask::sendIds, game, Texts{"7", "8"}),
              "get game.quiz.test <query xmlns='game:iq:getimageurl_for_web'><fb_id>7</fb_id><fb_id>8</fb_id></query>");
    // The address is split at the @ and the slash: the part before the @ becomes `fb_id`, the part
    // after it `domain`, and the resource "phone" is not sent.
    EXPECT_EQ(requestText(&GetImageURLTask::GetImageURL, game, "ben@quiz.test/phone"),
              "get game.quiz.test <query xmlns='game:iq:getimageurl'><domain>quiz.test</domain>"
              "<fb_id>ben</fb_id></query>");
    // A text without an @ is taken as the id as a whole. The `domain` element is still sent, but
    // empty.
    EXPECT_EQ(requestText(&GetImageURLTask::GetImageURL, game, "10042"),
              "get game.quiz.test <query xmlns='game:iq:getimageurl'><domain/><fb_id>10042</fb_id></query>");
    EXPECT_EQ(requestText(&RelearningNotifierTask::RelearningNotifier, game),
              "get game.quiz.test <query xmlns='yarvel:iq:relearning'/>");

    EXPECT_EQ(requestText(&LeaveGameTask::LeaveGame, table),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:leavetable'/>");
    using Bids = std::vector<YarvelCategoryBids>;
    // The flag belongs to the whole call but is repeated in each bid. The ampersand in the second
    // category shows that texts are escaped when the query is written.
    EXPECT_EQ(requestText(&YarvelBidCategoriesTask::sendBids, table, Bids{{"Music", "50"}, {"Art & Film", "5"}}, true),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:bid'>"
              "<bid><category>Music</category><amount>50</amount><user_triggered>true</user_triggered></bid>"
              "<bid><category>Art &amp; Film</category><amount>5</amount><user_triggered>true</user_triggered></bid>"
              "</query>");
    EXPECT_EQ(requestText(&YarvelBidCategoriesTask::sendBids, table, Bids{{"Music", "50"}}, false),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:bid'><bid><category>Music</category>"
              "<amount>50</amount><user_triggered>false</user_triggered></bid></query>");
    EXPECT_EQ(requestText(&NextRoundNotifierTask::standUpGame, table, "online", "4.1"),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:nextround'><player_state>online</player_state>"
              "<version>4.1</version></query>");

    EXPECT_EQ(requestText(&ActivatePlayerTask::ActivatePlayer, table, false),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:activatepartyjoin'><activate>false</activate></query>");
    // The apostrophe is sent as it is: `requestText` replaces only double quotes, so an escaped
    // form would show up here.
    EXPECT_EQ(requestText(&SetPartyConfigTask::SetPartyConfig, table, "Anna's party", true),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:setpartyconfig'><party_name>Anna's party</party_name>"
              "<near_by>true</near_by></query>");
    EXPECT_EQ(requestText(&StartPartyTask::StartTheParty, table),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:startgame'/>");
    EXPECT_EQ(requestText(&ExtendPartyStartTimeTask::ExtendPartyTimeBy, table, "60"),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:extendautogamestart'><extendtime>60</extendtime></query>");

    // Blanks around an answer and letters outside ASCII must reach the server unchanged, so the
    // text may be neither trimmed nor converted.
    EXPECT_EQ(requestText(&YarvelSelectAnswerTask::selectAnswer, table, " Dvořák ", "q7"),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:answer'><answer> Dvořák </answer><id>q7</id></query>");
    using Answers = std::vector<YarvelSelectAnswerInfoStruct>;
    // The struct lists the answer before the question id, but the XML has the id first. Swapping
    // the two in the initializer would still compile, as both are texts.
    EXPECT_EQ(
        requestText(&AnswersListNotifierTask::notifySelectedAnswers, table, Answers{{"Oslo", "q7"}, {"Rome", "q8"}}),
        "set 12@game.quiz.test <query xmlns='yarvel:iq:offlineanswerslist'>"
        "<offline_data><question_id>q7</question_id><answer>Oslo</answer></offline_data>"
        "<offline_data><question_id>q8</question_id><answer>Rome</answer></offline_data></query>");
    EXPECT_EQ(requestText(&MediaDownloadNotifierTask::MediaDownloadNotifier, table, "q7"),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:questionmediadownloaded'>"
              "<questionid>q7</questionid></query>");
    // The capital letters are part of the namespace. Namespaces are compared letter by letter, so
    // a spelling in lower case would be a different query.
    EXPECT_EQ(requestText(&ScreenShotNotifierTask::sendScreenShotQuesTionID, game, "q7"),
              "set game.quiz.test <query xmlns='yarvel:iq:questionScreenShot'><questionid>q7</questionid></query>");
    EXPECT_EQ(requestText(&QuestionFeedbackNotifierTask::sendFeedback, table, "q7", "2"),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:answerfeedback'><questionid>q7</questionid>"
              "<feedback>2</feedback></query>");
    // The address contains an ampersand, which must be escaped, since a bare one would make the
    // XML malformed.
    EXPECT_EQ(requestText(&ContentDownloadNotifierTask::notifyDownload, game, "https://a.test/?b&c", "t1"),
              "set game.quiz.test <query xmlns='yarvel:iq:notifycontentdownload'><url>https://a.test/?b&amp;c</url>"
              "<id>t1</id></query>");

    // An empty text is sent here as an empty element, unlike the empty password of a challenge
    // reply, which is omitted.
    EXPECT_EQ(requestText(&AcceptSendEnergyTask::acceptSendEnergy, game, "ACCEPT", "ben", "a.png", "5", ""),
              "get game.quiz.test <query xmlns='yarvel:iq:acceptsendenergy'><action>ACCEPT</action><id>ben</id>"
              "<imageurl>a.png</imageurl><energyup>5</energyup><alertid/></query>");
    EXPECT_EQ(requestText(&EnergyUseNotifierTask::UseEnergy, game, "cola"),
              "set game.quiz.test <query xmlns='yarvel:iq:claimenergy'><energyid>cola</energyid></query>");
    EXPECT_EQ(requestText(&PeriodicEnergyNotifierTask::PeriodicEnergyNotifier, game),
              "get game.quiz.test <query xmlns='yarvel:iq:energyrefill'/>");
    EXPECT_EQ(requestText(&PowerUpUsedNotifierTask::notifyPowerUpUsed, table, "50-50"),
              "set 12@game.quiz.test <query xmlns='yarvel:iq:notifypowerupused'><id>50-50</id></query>");

    EXPECT_EQ(requestText(&GetRewardForVideoNotifierTask::sendRewardAmount, game, "anna", "20", ""),
              "set game.quiz.test <query xmlns='yarvel:iq:get:rewardForVideo'><playerid>anna</playerid>"
              "<amount>20</amount><version/></query>");
    using Friends = std::vector<EnergyRewardStruct>;
    // Only the first member of each friend is sent. The name and the picture of "Ben" do not
    // appear, and `imageurl` holds the separate last argument.
    EXPECT_EQ(
        requestText(&ShareViaRewardTask::sendInviteeList, game, Friends{{"7", "Ben", "b.png"}, {"8", "", ""}}, "a.png"),
        "set game.quiz.test <query xmlns='yarvel:iq:get:shareviachips'><friend>7</friend><friend>8</friend>"
        "<imageurl>a.png</imageurl></query>");
    // With neither friends nor a picture the query has no children at all, not even an empty
    // `imageurl`.
    EXPECT_EQ(requestText(&ShareViaRewardTask::sendInviteeList, game, Friends{}, ""),
              "set game.quiz.test <query xmlns='yarvel:iq:get:shareviachips'/>");
    EXPECT_EQ(requestText(&ClaimAchievementTask::ClaimAchievement, game, "a1"),
              "set game.quiz.test <query xmlns='yarvel:iq:claimachievement'><achievementid>a1</achievementid></query>");
    EXPECT_EQ(requestText(&GetAllAchievementsTask::GetAchievementsList, game),
              "get game.quiz.test <query xmlns='yarvel:iq:achievement'/>");

    EXPECT_EQ(requestText(&GameConfigTask::AskForGameConfig, game),
              "set game.quiz.test <query xmlns='game:iq:getgameconfig'/>");
    // The time comes from the `clock` declared at the top of this test, in whole seconds.
    EXPECT_EQ(requestText(&SyncUTCTimeTask::SyncUTCTime, game),
              "get game.quiz.test <query xmlns='game:iq:getgameservertime'><client_time>1700000000</client_time>"
              "</query>");

    // The argument is sent as `reject`, so true stands for a rejection and not for a consent to
    // delete.
    EXPECT_EQ(requestText(&DeleteAccountRequestNotifierTask::RequestDeleteAccount, game, true),
              "set game.quiz.test <query xmlns='rbz:iq:deletedata'><reject>true</reject></query>");
    EXPECT_EQ(requestText(&UserMigrateNotifierTask::UserMigrateNotifier, game, "0cc175b9", false),
              "get game.quiz.test <query xmlns='yarvel:iq:migrate'><old_id>0cc175b9</old_id>"
              "<migrate>false</migrate></query>");
    // The two empty texts are kept as empty elements, so the query always shows the same three
    // children in this case.
    EXPECT_EQ(
        requestText(&TournamentRegistrationNotifierTask::notifyRegistration, game, "t1", "", ""),
        "set game.quiz.test <query xmlns='yarvel:iq:notifyregistration'><tour_id>t1</tour_id><sku/><url/></query>");
}

// Each request is checked against one of two patterns, depending on where it looks for the reason:
// `besideQueryOr` with its default text, or `kInsideQuery`. The arguments matter little here, as
// they only have to produce a query whose namespace can be read.
TEST_F(ClientRequests, ReturnTheServersErrorTextOrADefaultTextWhenRejected) {
    EXPECT_EQ(errorTexts(&GetGameInvitationsTask::GetGameInvitations, game),
              besideQueryOr("Error retrieving game requests"));
    EXPECT_EQ(errorTexts(&GameChallengeReplyTask::ReplyGameChallenge, table, true, "", "", ""),
              besideQueryOr("An error occurred while sending game request reply."));
    EXPECT_EQ(errorTexts(&HeadToHeadChallengeListNotifierTask::sendOnlinePlayersList, game, std::vector<std::string>()),
              besideQueryOr("Error retrieving headtoheadlist"));
    EXPECT_EQ(errorTexts(&YarvelGetLeaderBoardTask::GetLeaderBoard, game),
              besideQueryOr("Error retrieving leaderboard"));
    EXPECT_EQ(errorTexts(&YarvelGetGlobalLeaderboardTask::GetGlobalLeaderBoard, game),
              besideQueryOr("Error retrieving leaderboard"));
    EXPECT_EQ(errorTexts(&GetPlayerInfoTask::GetPlayerInfo, table, "7"), besideQueryOr("Error retrieving leaderboard"));
    // A reason beside the query is ignored by this request, and there is no default text in its
    // place.
    EXPECT_EQ(errorTexts(&GetVcardForIdNotifierTask::sendIds, game, std::vector<std::string>()), kInsideQuery);
    EXPECT_EQ(errorTexts(&GetImageURLTask::GetImageURL, game, "7"), besideQueryOr("Error retrieving image url"));
    EXPECT_EQ(errorTexts(&RelearningNotifierTask::RelearningNotifier, game), kInsideQuery);
    EXPECT_EQ(errorTexts(&LeaveGameTask::LeaveGame, table), besideQueryOr("An error occurred while leaving table."));
    EXPECT_EQ(errorTexts(&YarvelBidCategoriesTask::sendBids, table, std::vector<YarvelCategoryBids>(), true),
              besideQueryOr("Bid Error! Please try again"));
    EXPECT_EQ(errorTexts(&NextRoundNotifierTask::standUpGame, table, "online", "4.1"),
              besideQueryOr("An error occurred while leaving table."));
    EXPECT_EQ(errorTexts(&ActivatePlayerTask::ActivatePlayer, table, true),
              besideQueryOr("An error occurred while leaving table."));
    EXPECT_EQ(errorTexts(&SetPartyConfigTask::SetPartyConfig, table, "Ours", true),
              besideQueryOr("An error occurred while setting party name."));
    EXPECT_EQ(errorTexts(&StartPartyTask::StartTheParty, table),
              besideQueryOr("An error occurred while starting party."));
    EXPECT_EQ(errorTexts(&ExtendPartyStartTimeTask::ExtendPartyTimeBy, table, "60"),
              besideQueryOr("An error occurred while leaving table."));
    EXPECT_EQ(errorTexts(&ScreenShotNotifierTask::sendScreenShotQuesTionID, game, "q7"), kInsideQuery);
    EXPECT_EQ(errorTexts(&QuestionFeedbackNotifierTask::sendFeedback, table, "q7", "2"), kInsideQuery);
    // With an empty default text the expected result is "beside||": only a reason beside the query
    // gets into the record.
    EXPECT_EQ(errorTexts(&AcceptSendEnergyTask::acceptSendEnergy, game, "", "", "", "", ""), besideQueryOr(""));
    EXPECT_EQ(errorTexts(&EnergyUseNotifierTask::UseEnergy, game, "cola"), kInsideQuery);
    EXPECT_EQ(errorTexts(&PeriodicEnergyNotifierTask::PeriodicEnergyNotifier, game), kInsideQuery);
    EXPECT_EQ(errorTexts(&ShareViaRewardTask::sendInviteeList, game, std::vector<EnergyRewardStruct>(), ""),
              besideQueryOr("An error occurred while sending invite request."));
    EXPECT_EQ(errorTexts(&ClaimAchievementTask::ClaimAchievement, game, "a1"), besideQueryOr(""));
    EXPECT_EQ(errorTexts(&GetAllAchievementsTask::GetAchievementsList, game),
              besideQueryOr("Error occurred while retrieving achievement list"));
    EXPECT_EQ(errorTexts(&GameConfigTask::AskForGameConfig, game), besideQueryOr(""));
    EXPECT_EQ(errorTexts(&SyncUTCTimeTask::SyncUTCTime, game), besideQueryOr("Error retrieving server time"));
    EXPECT_EQ(errorTexts(&DeleteAccountRequestNotifierTask::RequestDeleteAccount, game, true), besideQueryOr(""));
    EXPECT_EQ(errorTexts(&UserMigrateNotifierTask::UserMigrateNotifier, game, "", true), besideQueryOr(""));
    EXPECT_EQ(errorTexts(&TournamentRegistrationNotifierTask::notifyRegistration, game, "t1", "", ""), kInsideQuery);
}

// Lets the same request expire twice, first with `keeps_login_without_reply` off and then with it
// on. The first time only the timeout handler is called, the second time only the error text is
// reported.
TEST_F(ClientRequests, TimeoutClosesTheConnectionUnlessTheRequestIsRepeatedAutomatically) {
    // Replaces the real time, so that the request can expire without waiting.
    talk_base::ManualClock clock;
    // Counts over both rounds and is not reset. It becomes 1 in the first round and must still be
    // 1 after the second, which proves that the handler was not called again. The rounds therefore
    // cannot be swapped.
    int ended = 0;
    buzz::login_context().on_request_timeout = [&ended](buzz::XmppTask*) { ++ended; };
    for (const bool isAskedAgain : {false, true}) {
        std::string error;
        auto* time = new SyncUTCTimeTask;
        // Both captured variables must outlive the callback, and `error` is new in each round. The
        // record is read only on failure, where it must not be null.
        time->callback = [&error](bool ok, std::unique_ptr<GameTimeSyncStruct> times) {
            error = ok ? "" : times->error;
        };
        // Has to be set before `Start`, like the callback.
        time->keeps_login_without_reply = isAskedAgain;
        time->SyncUTCTime(game);
        time->Start();
        // The request must have been sent before the clock moves, otherwise its waiting time would
        // not have begun.
        server.expectStanza("game:iq:getgameservertime");
        clock.Advance(31'000);
        // Advancing the clock alone does nothing to the task. The pump has to poll its tasks to
        // notice the expiry, and the results are compared only after the messages have been
        // processed too.
        world.pump->PollTasks();
        world.processMessages();
        EXPECT_EQ(ended, 1);
        // The text for a missing reply is the same default text as for a rejection without a
        // reason.
        EXPECT_EQ(error, isAskedAgain ? "Error retrieving server time" : "");
    }
}

}  // namespace
