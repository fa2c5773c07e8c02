/*
 * Checks the record that each kind of request delivers after the server has answered it. A test
 * sends a request by naming the method that fills it, then answers with a payload as a result or
 * as an error, and compares the fields. Some records are filled from an error reply too, others
 * ignore its content, and several tests pin down that difference. Payloads with partial, empty or
 * unreadable content show the default values.
 */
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

using namespace game_tasks;

namespace {

// Tests the records that are made from the server's replies. The XML of the requests is tested in requests_test.cpp.
class ServerReplyParsing : public MessageTest {
protected:
    // Inserts both arguments into the XML without escaping, so the children may be markup, but a
    // plain text must not contain characters such as "<" or "&".
    static std::string query(const std::string& name_space, const std::string& children) {
        return "<query xmlns='" + name_space + "'>" + children + "</query>";
    }

    // Requests go either to the game service or to a single table. The table has no resource here.
    // Tests that need one pass a full address as the sender of the reply.
    const buzz::Jid game{"game.quiz.test"};
    const buzz::Jid table{"12@game.quiz.test"};
};

// The destroy element contains the text "destroy", not "true", and still sets the flag. The second
// invitation lacks the element, and its flag stays false.
TEST_F(ServerReplyParsing, ReadsPendingGameInvitations) {
    const auto stored =
        sendRequest(&GetGameInvitationsTask::GetGameInvitations, game)
            .replyWithResult(query("yarvel:iq:invitations",
                                   "<invitation>" +
                                       makeElements("sender tableid goto_url sendername msg tabletype ticketcost "
                                                    "table_invite_password table_owner destroy popup_msg entry_key") +
                                       "</invitation><invitation><sender>ben</sender></invitation>"));
    ASSERT_EQ(stored->invitations.size(), 2);
    const GameChallengeStruct& first = stored->invitations[0];
    EXPECT_EQ(joinFields(first.sender, first.tableId, first.gotoUrl, first.senderName, first.message, first.tableType,
                         first.ticketCost, first.tablePassword, first.tableOwner, first.destroy),
              "sender tableid goto_url sendername msg tabletype ticketcost table_invite_password table_owner true");
    EXPECT_EQ(first.popupMessage + first.entryKey, "") << "only the push contains these fields";
    EXPECT_EQ(stored->invitations[1].sender, "ben");
    EXPECT_FALSE(stored->invitations[1].destroy);
    // A reply without any payload still delivers a record, and its list is empty.
    EXPECT_TRUE(
        sendRequest(&GetGameInvitationsTask::GetGameInvitations, game).replyWithResult("")->invitations.empty());
}

// A result never counts as a rejection here, even without content. An error counts as one when it
// is empty or says "no", but not when it says "yes".
TEST_F(ServerReplyParsing, ReadsWhetherTheServerRejectedAnAcceptedInvitation) {
    // Creates a new request for each call, because a task deletes itself after its reply and can't
    // be answered twice.
    const auto answer = [this] {
        return sendRequest(&GameChallengeReplyTask::ReplyGameChallenge, table, true, "", "ben", "ingame");
    };
    EXPECT_FALSE(answer().replyWithResult("")->isRejected);
    EXPECT_TRUE(answer().replyWithError("")->isRejected);
    EXPECT_TRUE(answer().replyWithError("<accept xmlns='yarvel:iq:invitereply'>no</accept>")->isRejected);
    EXPECT_FALSE(answer().replyWithError("<accept xmlns='yarvel:iq:invitereply'>yes</accept>")->isRejected);
    // The element is called error instead of accept, and the text "yes" has the same effect as in
    // the line above.
    EXPECT_FALSE(answer().replyWithError("<error xmlns='yarvel:iq:invitereply'>yes</error>")->isRejected);
}

TEST_F(ServerReplyParsing, ReadsAtWhichTablesFriendsPlay) {
    const auto list =
        sendRequest(&HeadToHeadChallengeListNotifierTask::sendOnlinePlayersList, game, std::vector<std::string>())
            .replyWithResult(query("yarvel:iq:get:playertableinfo",
                                   "<player>" + makeElements("playerid tableid worststring tabletype gameid") +
                                       "</player><player><playerid>8</playerid></player>"));
    ASSERT_EQ(list->players.size(), 2);
    const HeadToHeadChallengeStruct& first = list->players[0];
    EXPECT_EQ(joinFields(first.playerId, first.tableId, first.worstString, first.tableType, first.gameId),
              "playerid tableid worststring tabletype gameid");
    // The trailing space belongs to the expected text. joinFields() writes a gap before every
    // field but the first, so an empty last field leaves "8 ".
    EXPECT_EQ(joinFields(list->players[1].playerId, list->players[1].gameId), "8 ");
}

// One set of rows is sent to both kinds of leaderboard, so the different counts come from the
// requests and not from the payload.
TEST_F(ServerReplyParsing, ReadsFriendAndGlobalLeaderboards) {
    const std::string row = makeElements("level user name gender hash money trophy image rank");
    const std::string rows = "<leader>" + row + "</leader><gleader_top>" + row + "</gleader_top><gleader_around>" +
                             row + "</gleader_around><gleader_around/>";

    const auto friends = sendRequest(&YarvelGetLeaderBoardTask::GetLeaderBoard, game)
                             .replyWithResult(query("yarvel:iq:leaderboard", rows));
    // Two players near the own rank are expected because the empty gleader_around element also
    // makes an entry.
    ASSERT_EQ(joinFields(friends->friends.size(), friends->topPlayers.size(), friends->playersNearOwnRank.size()),
              "1 1 2");
    const YarvelLeaderInfoStruct& leader = friends->friends[0];
    // The rank is sent for a friend as well but is not read, so the expected text ends with a
    // space. The same row in the list near the own rank does give "rank".
    EXPECT_EQ(joinFields(leader.level, leader.user, leader.name, leader.gender, leader.hash, leader.money,
                         leader.trophy, leader.image, leader.rank),
              "level user name gender hash money trophy image ");
    EXPECT_EQ(friends->playersNearOwnRank[0].rank, "rank");

    const auto all = sendRequest(&YarvelGetGlobalLeaderboardTask::GetGlobalLeaderBoard, game)
                         .replyWithResult(query("yarvel:iq:globalleaderboard", rows));
    // The global leaderboard ignores the leader row, hence 0 friends, while the other two lists
    // are read as before.
    EXPECT_EQ(joinFields(all->friends.size(), all->topPlayers.size(), all->playersNearOwnRank.size()), "0 1 2");
}

// The sender keeps its resource "seat" in a player record. The statistics are a nested structure,
// but their elements lie directly below the query, next to the name and the level.
TEST_F(ServerReplyParsing, ReadsPlayerProfilesVcardsAndPictureUrls) {
    const auto ask_player = [this] { return sendRequest(&GetPlayerInfoTask::GetPlayerInfo, table, "7"); };
    const auto info = ask_player().replyWithResult(
        query("yarvel:iq:playerinfo",
              makeElements("player name level money playerxp nextxp favgenre playertotalwin playertotalloss winstreak "
                           "lossstreak playercorrectq playerwrongq title max_chips trophy") +
                  "<achievements><id>a1</id><id>a2</id></achievements><player_state>playing</player_state>"),
        "12@game.quiz.test/seat");
    const PlayerStatistics& games = info->statistics;
    EXPECT_EQ(joinFields(info->sender, info->playerId, info->name, info->level, info->money, info->xp, info->nextXp,
                         info->favGenre, games.totalWins, games.totalLosses, games.winStreak, games.lossStreak,
                         games.correctAnswers, games.wrongAnswers, info->title, info->maxChips, info->trophy),
              "12@game.quiz.test/seat player name level money playerxp nextxp favgenre playertotalwin "
              "playertotalloss winstreak lossstreak playercorrectq playerwrongq title max_chips trophy");
    EXPECT_EQ(info->status, STATUS_NONE) << "only a table sends the status";
    EXPECT_EQ(info->achievements, (std::vector<std::string>{"a1", "a2"}));
    // An error reply is read too: the player id is taken from its payload.
    EXPECT_EQ(ask_player().replyWithError(query("yarvel:iq:playerinfo", "<player>7</player>"))->playerId, "7");

    const auto cards = sendRequest(&GetVcardForIdNotifierTask::sendIds, game, std::vector<std::string>{"7", "8"})
                           .replyWithError(query("game:iq:getimageurl_for_web", "<vcard>Anna</vcard><vcard/>"));
    // The empty vcard becomes an empty string instead of being skipped, so the entries keep their
    // positions. This reply is an error as well, and its content is still used.
    EXPECT_EQ(cards->vcards, (std::vector<std::string>{"Anna", ""}));

    const auto image = [this](const std::string& children) {
        const auto reply = sendRequest(&GetImageURLTask::GetImageURL, game, "ben@quiz.test")
                               .replyWithResult(query("game:iq:getimageurl", children));
        return joinFields(reply->image, reply->jid);
    };
    // The address is put together from two elements as "fb_id@domain". If the domain is empty, the
    // "@" is left out too, which gives "10042". The space before it in the next line stands for
    // the missing image.
    EXPECT_EQ(image(makeElements("image fb_id domain")), "image fb_id@domain");
    EXPECT_EQ(image("<fb_id>10042</fb_id><domain/>"), " 10042");
}

// A category without data is kept with an empty text, like Music. Data without a category is
// dropped, like "lost".
TEST_F(ServerReplyParsing, ReadsTheStatisticsOfRelearningGames) {
    const auto meter = [this](const std::string& children) {
        return sendRequest(&RelearningNotifierTask::RelearningNotifier, game)
            .replyWithResult(query("yarvel:iq:relearning", children));
    };
    using Pairs = std::vector<std::pair<std::string, std::string>>;

    const auto full =
        meter(makeElements("total_correct total_wrong total_seen description button_text coins popup_text "
                           "total_correct_change total_wrong_change popup_visible coin_visible") +
              "<category_map_data><category>Art</category><category_data>3/5</category_data>"
              "</category_map_data><category_map_data><category_data>lost</category_data>"
              "</category_map_data><category_map_data><category>Music</category></category_map_data>");
    // The order and the labels are set by the client: the payload sends correct, wrong and seen,
    // and the record lists them the other way round.
    EXPECT_EQ(full->stats, (Pairs{{"All Time Questions", "total_seen"},
                                  {"Incorrect Answers", "total_wrong"},
                                  {"Correct Answers", "total_correct"}}));
    EXPECT_EQ(full->category_map_data, (Pairs{{"Art", "3/5"}, {"Music", ""}}));
    EXPECT_EQ(joinFields(full->description, full->button_text, full->coins, full->popup_text,
                         full->total_correct_change, full->total_wrong_change, full->popup_visible, full->coin_visible),
              "description button_text coins popup_text total_correct_change total_wrong_change true true");

    const auto small = meter("<total_correct>4</total_correct>");
    // A number that was not sent gets no row, so one element gives a list of one pair and not
    // three.
    EXPECT_EQ(small->stats, (Pairs{{"Correct Answers", "4"}}));
    // The two flags have opposite defaults: without their elements the popup is hidden and the
    // coins are visible. Only an explicit "false" is shown to hide the coins.
    EXPECT_EQ(joinFields(small->popup_visible, small->coin_visible), "false true");
    EXPECT_FALSE(meter("<coin_visible>false</coin_visible>")->coin_visible);
}

// The replies treat the sender in two ways. Leaving and standing up keep the full address with the
// seat, while the party records contain the address of the table without its resource.
TEST_F(ServerReplyParsing, ReadsRepliesToLeavingATableAndChangingAParty) {
    const std::string seat = "12@game.quiz.test/seat";
    EXPECT_EQ(sendRequest(&LeaveGameTask::LeaveGame, table).replyWithResult("", seat)->sender, seat);
    EXPECT_EQ(sendRequest(&LeaveGameTask::LeaveGame, table).replyWithError("", seat)->sender, seat);
    const auto stays =
        sendRequest(&NextRoundNotifierTask::standUpGame, table, "online", "4.1").replyWithResult("", seat);
    EXPECT_EQ(joinFields(stays->sender, stays->error), seat + " ");
    EXPECT_EQ(sendRequest(&StartPartyTask::StartTheParty, table).replyWithResult("")->error, "");

    const auto party =
        sendRequest(&SetPartyConfigTask::SetPartyConfig, table, "Ours", true)
            .replyWithResult(query("yarvel:iq:setpartyconfig", makeElements("party_name near_by")), seat);
    EXPECT_EQ(joinFields(party->sender, party->partyName, party->nearBy), "12@game.quiz.test party_name near_by");

    // Returns all three fields as one text, so each case below also checks that the sender is set,
    // even when the payload is empty.
    const auto extend = [&](const std::string& payload) {
        const auto reply =
            sendRequest(&ExtendPartyStartTimeTask::ExtendPartyTimeBy, table, "60").replyWithResult(payload, seat);
        return joinFields(reply->sender, reply->extendTime, reply->timeToStart);
    };
    const auto with = [](const std::string& children) { return query("yarvel:iq:extendautogamestart", children); };
    // Only the time to start is divided by 1000 and cut down, from 90500 to 90. The extension
    // stays 60000. Unreadable or missing numbers become 0.
    EXPECT_EQ(extend(with("<extendtime>60000</extendtime><timetostart>90500</timetostart>")),
              "12@game.quiz.test 60000 90");
    EXPECT_EQ(extend(with("<timetostart>soon</timetostart>")), "12@game.quiz.test 0 0");
    EXPECT_EQ(extend(""), "12@game.quiz.test 0 0");
}

TEST_F(ServerReplyParsing, ReadsRepliesToAnswersQuestionFeedbackAndDownloads) {
    const auto answer = [this] { return sendRequest(&YarvelSelectAnswerTask::selectAnswer, table, "Oslo", "q7"); };
    EXPECT_EQ(*answer().replyWithResult(query("yarvel:iq:answer", "<answer>Oslo</answer>")), "Oslo");
    // The answer is taken only from a result. The error carries the same payload, but the record
    // is an empty string.
    EXPECT_EQ(*answer().replyWithError(query("yarvel:iq:answer", "<answer>Oslo</answer>")), "");

    const auto report = sendRequest(&ScreenShotNotifierTask::sendScreenShotQuesTionID, game, "q7")
                            .replyWithResult(query("yarvel:iq:questionScreenShot", makeElements("questionid error")));
    // The payload contains an error element, but the field stays empty because this reply is a
    // result.
    EXPECT_EQ(joinFields(report->questionId, report->error), "questionid ");
    EXPECT_EQ(sendRequest(&QuestionFeedbackNotifierTask::sendFeedback, table, "q7", "1")
                  .replyWithResult(query("yarvel:iq:answerfeedback", "<table>12@game.quiz.test/seat</table>"))
                  ->table.resource(),
              "seat");
    const auto content = sendRequest(&ContentDownloadNotifierTask::notifyDownload, game, "a.zip", "t1")
                             .replyWithError(query("yarvel:iq:notifycontentdownload", makeElements("url tid ttl")));
    // The two spaces enclose the empty tid: it is sent, but the record does not take it over. The
    // text "ttl" is not a number, and the record holds 86400.
    EXPECT_EQ(joinFields(content->url, content->tid, content->ttl), "url  86400");

    // These replies have no content. The test only checks that they arrive.
    using Answers = std::vector<YarvelSelectAnswerInfoStruct>;
    // The check is for a pointer that is not null. Whether the reply was reported as a result or
    // an error has already been compared in waitForRecord().
    EXPECT_TRUE(sendRequest(&AnswersListNotifierTask::notifySelectedAnswers, table, Answers()).replyWithResult(""));
    EXPECT_TRUE(sendRequest(&MediaDownloadNotifierTask::MediaDownloadNotifier, table, "q7").replyWithError(""));
}

TEST_F(ServerReplyParsing, ReadsRepliesAfterUsingEnergyItemsAndPowerUps) {
    const auto used = sendRequest(&EnergyUseNotifierTask::UseEnergy, game, "cola")
                          .replyWithResult(query("yarvel:iq:claimenergy", makeElements("energyid error")));
    // As with the screenshot report, the error element of a result is not copied to the record.
    EXPECT_EQ(joinFields(used->energyid, used->error), "energyid ");
    const auto refill =
        sendRequest(&PeriodicEnergyNotifierTask::PeriodicEnergyNotifier, game)
            .replyWithResult(query("yarvel:iq:energyrefill", makeElements("energy next_etime utc_next_etime")));
    // The three values are kept as text, so even content that is not a number arrives unchanged.
    EXPECT_EQ(joinFields(refill->energy, refill->next_etime, refill->utc_next_etime),
              "energy next_etime utc_next_etime");
    // The id is read from an error reply too, so the caller can tell which power-up it concerns.
    EXPECT_EQ(sendRequest(&PowerUpUsedNotifierTask::notifyPowerUpUsed, table, "50-50")
                  .replyWithError(query("yarvel:iq:notifypowerupused", "<id>50-50</id>"))
                  ->id,
              "50-50");
}

TEST_F(ServerReplyParsing, ReadsRewardsForWatchedVideosAndTheAchievementList) {
    const auto video = [this] {
        return sendRequest(&GetRewardForVideoNotifierTask::sendRewardAmount, game, "anna", "20", "4.1");
    };
    // The same payload is used for both replies, so the type of the reply alone explains the
    // difference: a result fills both fields, including the error, and an error reply leaves both
    // empty. The expected " " is just the gap between two empty fields.
    const std::string both = query("yarvel:iq:get:rewardForVideo", makeElements("amount error"));
    const auto granted = video().replyWithResult(both);
    EXPECT_EQ(joinFields(granted->amount, granted->error), "amount error");
    const auto refused = video().replyWithError(both);
    EXPECT_EQ(joinFields(refused->amount, refused->error), " ");

    // Serves as the list of elements and as the expected text, so its order must match the fields
    // in the comparison below.
    const std::string fields =
        "id name url profile_url title money lock xp progress_numerator progress_denominator gpgid";
    const auto list = sendRequest(&GetAllAchievementsTask::GetAchievementsList, game)
                          .replyWithResult(query("yarvel:iq:achievement", "<achievement>" + makeElements(fields) +
                                                                              "</achievement><achievement><id>a2</id>"
                                                                              "</achievement>"));
    ASSERT_EQ(list->achievements.size(), 2);
    const AchievementsInfoStruct& first = list->achievements[0];
    EXPECT_EQ(joinFields(first.id, first.name, first.url, first.profile_url, first.title, first.money, first.lock,
                         first.xp, first.progress_numerator, first.progress_denominator, first.gpgid),
              fields);
    // The lock is a text and not a flag: if the element is missing, it is empty instead of false.
    EXPECT_EQ(joinFields(list->achievements[1].id, list->achievements[1].lock), "a2 ");
}

TEST_F(ServerReplyParsing, ReadsTheReplyToAnAccountDeletionRequest) {
    // Set up before the first request, so that it is already in place when a reply gets its time
    // of arrival.
    const engine::TestClock clock(1'700'000'000);
    const auto keep = [this] {
        return sendRequest(&DeleteAccountRequestNotifierTask::RequestDeleteAccount, game, true);
    };
    const auto kept = keep().replyWithResult(
        query("rbz:iq:deletedata", makeElements("message1 message2 heading1 heading2") +
                                       "<reject>true</reject><time>1.5</time><button1>" +
                                       makeElements("buttontext actionlink") + "</button1><button2/><button2/>"));
    EXPECT_EQ(joinFields(kept->message1, kept->message2, kept->heading1, kept->heading2, kept->reject),
              "message1 message2 heading1 heading2 true");
    // The time in the reply is relative: the deadline lies 1.5 after the arrival. The value 1.5
    // has an exact binary form, which allows a comparison without a tolerance.
    EXPECT_EQ(kept->deadline - kept->received_at, 1.5);
    // Buttons are lists, and an empty button element still adds an entry, so the two empty button2
    // elements give 2.
    ASSERT_EQ(joinFields(kept->button1.size(), kept->button2.size()), "1 2");
    EXPECT_EQ(joinFields(kept->button1[0].buttontext, kept->button1[0].actionlink), "buttontext actionlink");
    const auto refused =
        keep().replyWithError(query("rbz:iq:deletedata", "<reject>true</reject><message1>x</message1>"));
    // An error reply passes on the reject flag but not the message, so the text ends after "true"
    // and a space.
    EXPECT_EQ(joinFields(refused->reject, refused->message1), "true ");
}

TEST_F(ServerReplyParsing, ReadsTournamentRegistrations) {
    const auto registered = [this](const std::string& children) {
        return sendRequest(&TournamentRegistrationNotifierTask::notifyRegistration, game, "t1", "", "")
            .replyWithResult(query("yarvel:iq:notifyregistration", children));
    };
    const auto full = registered(makeElements("tour_id media_link reply error"));
    // No registration element is sent here and the flag is still true. A missing element therefore
    // counts as registered, and only a present one with a different text, such as "TRUE" below,
    // turns the flag off.
    EXPECT_EQ(joinFields(full->tour_id, full->media_link, full->reply, full->error, full->registration),
              "tour_id media_link reply error true");
    EXPECT_TRUE(registered("<registration>true</registration>")->registration);
    EXPECT_FALSE(registered("<registration>TRUE</registration>")->registration);
}

// Both times exceed 32 bits. The client time also has a leading space, a plus sign and a trailing
// letter, which the conversion accepts: " +5000000003s" becomes 5000000003.
TEST_F(ServerReplyParsing, ReadsTheServerTimeAndReplacesInvalidTimesByZero) {
    const auto sync = [this](const std::string& payload) {
        const auto reply = sendRequest(&SyncUTCTimeTask::SyncUTCTime, game).replyWithResult(payload);
        return joinFields(reply->server_time, reply->client_time);
    };
    EXPECT_EQ(sync(query("game:iq:getgameservertime",
                         "<server_time>5000000000</server_time><client_time> +5000000003s</client_time>")),
              "5000000000 5000000003");
    // The server time is unreadable and the client time is missing, and both give 0. A caller
    // can't tell these two cases apart from the record.
    EXPECT_EQ(sync(query("game:iq:getgameservertime", "<server_time>noon</server_time>")), "0 0");
    EXPECT_EQ(sync(""), "0 0");
}

}  // namespace
