/*
 * Feeds messages about tables, players and parties to listener tasks and compares the records that
 * come back. The fixture wraps child elements in the query for a table or a new player, while the
 * other tests build their queries themselves. Most text fields are checked with elements that
 * contain their own names. The remaining values show how times are converted, what absent or empty
 * elements give, and whether a record keeps the full sender address.
 */
#include "protocol/game/table_pushes.h"
#include "message_test.h"
#include "talk/clock.h"

namespace {

const std::string kTable = "12@game.quiz.test/table";

class GameTablePushParsing : public MessageTest {
protected:
    // Takes only the children of the query, so a test can leave out any element. The caller owns
    // the returned record.
    std::unique_ptr<YarvelTableInfoStruct> pushTable(const std::string& children) {
        return receivePush(new game_tasks::TableInformationListenerTask,
                           "<query xmlns='yarvel:iq:tableinfo'>" + children + "</query>", kTable);
    }
    // Does the same for the message about a new player, which has a different namespace and gives
    // a player record instead of a table.
    std::unique_ptr<YarvelPlayerStruct> pushPlayer(const std::string& children) {
        return receivePush(new game_tasks::YarvelNewPlayerJoinedListenerTask,
                           "<query xmlns='yarvel:iq:playeradd'>" + children + "</query>", kTable);
    }
};

TEST_F(GameTablePushParsing, ReadsAllFieldsOfATableDescription) {
    // Must list the names in the same order as the `joinFields` call below, since the result is
    // compared with this text as a whole.
    const std::string texts =
        "name type tablestate playercount maxplayers ticketcost entry_key link adprovider money energy "
        "table_invite_password table_owner party_name tournament_name tournament_id playerrank questionasked "
        "questioncorrect theme_url theme_cloud_url bg_url housing1_url housing2_url";
    const auto table =
        pushTable(makeElements(texts) +
                  "<maxnumofquestions>12 or so</maxnumofquestions><relearning_total_time>90500</relearning_total_time>"
                  "<relearning_total_utc_time>1700000000000</relearning_total_utc_time>");
    EXPECT_EQ(
        joinFields(table->name, table->type, table->tableState, table->playerCount, table->maxPlayers,
                   table->ticketCost, table->entryKey, table->link, table->adProvider, table->money, table->energy,
                   table->tableInvitePassword, table->tableOwner, table->partyName, table->tournamentName,
                   table->tournamentId, table->playerRank, table->questionAsked, table->questionCorrect,
                   table->themeUrl, table->themeCloudUrl, table->bgUrl, table->housing1Url, table->housing2Url),
        texts);
    EXPECT_EQ(table->tableJid, "12@game.quiz.test");
    // The number at the start is read and the words after it are ignored.
    EXPECT_EQ(table->maxNumOfQuestions, 12);
    // The duration is converted to whole seconds, 90500 to 90, but the UTC time on the next line
    // is kept as received. That value needs more than 32 bits.
    EXPECT_EQ(table->relearningTotalTime, 90);
    EXPECT_EQ(table->relearningTotalUtcTime, 1'700'000'000'000);

    const auto bare = pushTable("<questionasked/>");
    // If these two elements are absent, the fields hold the text "0" each, joined to "00".
    EXPECT_EQ(bare->playerRank + bare->questionCorrect, "00");
    // The element is present but empty, so the field is empty. The "0" replaces only an absent
    // element.
    EXPECT_EQ(bare->questionAsked, "");
    EXPECT_FALSE(bare->question || bare->biddingCategory);
}

TEST_F(GameTablePushParsing, ConvertsTheTimeoutOfATableToADeadline) {
    // Uses the same clock in whole seconds as the unit of the deadline. This test runs on real
    // time, so it can only check a range.
    const auto now = [] { return static_cast<std::int64_t>(talk_base::Time() / 1000); };
    const std::int64_t before = now();
    // The timeout of 30999 counts as 30 seconds. As the message is read between the two calls of
    // `now`, the deadline lies between `before + 30` and `now() + 30`, even if a second passes
    // meanwhile.
    const std::int64_t at = pushTable("<timeout>30999</timeout>")->timeoutAt;
    EXPECT_GE(at, before + 30);
    EXPECT_LE(at, now() + 30);
    // The text "false", an empty element and a missing one all mean that there is no deadline. The
    // result is then 0 and not the current time.
    for (const char* none : {"<timeout>false</timeout>", "<timeout/>", ""}) EXPECT_EQ(pushTable(none)->timeoutAt, 0);
}

TEST_F(GameTablePushParsing, ReadsPowerUpsCurrentQuestionAndBiddingOfATable) {
    // Contains deliberately irregular values: a power-up without `enable`, one with "TRUE" and a
    // count between a blank and a word, and alternate options both inside and beside the question.
    const auto table = pushTable(
        "<powerup><id>50-50</id><price>20</price><image>half.png</image></powerup>"
        "<powerup><id>public poll</id><enable>TRUE</enable><count> -3 left</count></powerup>"
        "<question><question>Who?</question><timeout>15000</timeout><totaltimeout>20999</totaltimeout>"
        "<prev_ans>B</prev_ans><questionNumber>3</questionNumber><debug_info>x</debug_info>"
        "<option><text>A</text></option><alternate_option><pos>2</pos></alternate_option></question>"
        "<alternate_option><text>not of the question</text></alternate_option>"
        "<categorys><category><name>Art</name></category><bidvalue>5000000000</bidvalue><timeout>9000</timeout>"
        "</categorys>");
    ASSERT_EQ(table->powerUps.size(), 2);
    const PowerUPStruct& half = table->powerUps[0];
    // Without their elements, a power-up is enabled and its count is 0.
    EXPECT_EQ(joinFields(half.id, half.price, half.image, half.enabled, half.count), "50-50 20 half.png true 0");
    // The comparison with "true" respects case, so "TRUE" disables the power-up. From " -3 left"
    // the sign and the number are read.
    EXPECT_EQ(joinFields(table->powerUps[1].enabled, table->powerUps[1].count), "false -3");

    ASSERT_TRUE(table->question);
    const YarvelQuestion& question = *table->question;
    // Both times are converted to whole seconds and cut off: 15000 gives 15 and 20999 gives 20.
    EXPECT_EQ(joinFields(question.question, question.timeout, question.totalTimeoutSeconds), "Who? 15 20");
    EXPECT_EQ(question.previousAnswer + question.debugInfo, "") << "only the push of a question contains these fields";
    EXPECT_EQ(question.questionNumber, 3);
    ASSERT_EQ(question.options.size(), 1);
    // The option inside the question takes precedence, and the one beside it is not added.
    ASSERT_EQ(question.alternateOptions.size(), 1);
    EXPECT_EQ(question.alternateOptions[0].position, "2");

    ASSERT_TRUE(table->biddingCategory);
    const YarvelBiddingCategory& offer = *table->biddingCategory;
    // The timeout of a bidding stays at 9000, unlike that of the question. `categoryCount` is not
    // derived from the list and remains 0 although one category was read.
    EXPECT_EQ(joinFields(offer.categories.at(0).name, offer.bidValue, offer.timeout, offer.categoryCount),
              "Art 5000000000 9000 0");

    // If the question has no alternate option of its own, the one beside it is used.
    const auto beside = pushTable("<question><id>q</id></question><alternate_option><text>B</text></alternate_option>");
    ASSERT_EQ(beside->question->alternateOptions.size(), 1);
    EXPECT_EQ(beside->question->alternateOptions[0].text, "B");
}

TEST_F(GameTablePushParsing, ReadsThePlayersOfATable) {
    const std::string texts =
        "playerid playername playerlevel playermoney playerxp playertotalwin playertotalloss winstreak lossstreak "
        "playercorrectq playerwrongq";
    // Used for players in a table and for a player who joins, to show that both messages fill the
    // same fields.
    const auto joinPlayerFields = [](const YarvelPlayerStruct& player) {
        const PlayerStatistics& games = player.statistics;
        return joinFields(player.playerId, player.name, player.level, player.money, player.xp, games.totalWins,
                          games.totalLosses, games.winStreak, games.lossStreak, games.correctAnswers,
                          games.wrongAnswers);
    };
    const auto table =
        pushTable("<player>" + makeElements(texts + " yarvel") + "<player_state>left</player_state></player>" +
                  "<player><playerid>2</playerid><player_state>watching</player_state></player>");
    ASSERT_EQ(table->players.size(), 2);
    EXPECT_EQ(joinPlayerFields(table->players[0]), texts);
    EXPECT_EQ(table->players[0].penaltyLetters, "yarvel");
    EXPECT_EQ(table->players[0].status, STATUS_LEFT);
    EXPECT_EQ(table->players[1].playerId, "2");
    // The state "watching" has no effect in the player list of a table and leaves the status at
    // none.
    EXPECT_EQ(table->players[1].status, STATUS_NONE);

    const auto joined = pushPlayer(makeElements(texts + " total") + "<player_state>not-playing</player_state>");
    EXPECT_EQ(joinPlayerFields(*joined), texts);
    EXPECT_EQ(joined->total, "total");
    // This record keeps the full address with its resource, unlike `tableJid` of a table.
    EXPECT_EQ(joined->sender, kTable);
    EXPECT_EQ(joined->status, STATUS_NOT_PLAYING);

    // The conversion takes the table id from the sender, still with its resource, and the number
    // of players from `total`. The status "not playing" does not count as watching, hence the
    // "false" at the end.
    const CPPPlayerInfo newcomer = MakePlayerInfo(*joined);
    EXPECT_EQ(joinFields(newcomer.tableId, newcomer.playerId, newcomer.playerName, newcomer.money,
                         newcomer.statistics.wrongAnswers, newcomer.tablePlayerCount, newcomer.isWatchingText),
              kTable + " playerid playername playermoney playerwrongq total false");
    EXPECT_EQ(newcomer.status, STATUS_NOT_PLAYING);
}

TEST_F(GameTablePushParsing, ReadsWhetherATableHasClosed) {
    const auto update = [this](const std::string& children) {
        return receivePush(new game_tasks::TableUpdateListenerTask,
                           "<query xmlns='yarvel:iq:tableupdate'>" + children + "</query>", kTable);
    };
    const auto killed = update("<kill>Closed</kill>");
    EXPECT_EQ(joinFields(killed->kill, killed->message, killed->sender), "true Closed " + kTable);
    // The presence of the element decides, not its text, so an empty `kill` closes the table as
    // well. Its text only becomes the message.
    EXPECT_TRUE(update("<kill/>")->kill);
    EXPECT_FALSE(update("<timedout/>")->kill);
}

TEST_F(GameTablePushParsing, ReadsWhichPlayerHasLeftATable) {
    const auto left =
        receivePush(new game_tasks::SeatUpdateListenerTask,
                    "<query xmlns='yarvel:iq:updateseat'><table_owner>ben</table_owner><leave>anna</leave></query>",
                    "12@game.quiz.test/seat");
    EXPECT_EQ(left->leave, "anna");
    EXPECT_EQ(left->tableOwner, "ben");
    EXPECT_EQ(left->sender, "12@game.quiz.test/seat");

    const auto seat =
        receivePush(new game_tasks::SeatUpdateListenerTask,
                    "<query xmlns='yarvel:iq:updateseat'><seat index='1'><player>cem</player></seat></query>");
    // A message about an occupied seat, without `leave` and `table_owner`, leaves all three fields
    // empty.
    EXPECT_EQ(seat->leave + seat->tableOwner + seat->sender, "");
}

TEST_F(GameTablePushParsing, ReadsWhetherALatePlayerWatchesOrPlays) {
    const auto activated = receivePush(new game_tasks::PlayerActivatedListenerTask,
                                       "<query xmlns='yarvel:iq:broadcast:activatepartyjoin'>" +
                                           makeElements("player money activate worststring") +
                                           "<player_state>watching</player_state></query>",
                                       kTable);
    EXPECT_EQ(joinFields(activated->player, activated->money, activated->activate, activated->worstString),
              "player money activate worststring");
    // Here "watching" is recognized, in contrast to the player list of a table.
    EXPECT_EQ(activated->status, STATUS_WATCHING);
    EXPECT_EQ(activated->sender, "12@game.quiz.test");
}

TEST_F(GameTablePushParsing, ReadsThePlayersAndTicketPricesOfAGame) {
    const auto game = receivePush(new game_tasks::GameInfoListenerTask,
                                  "<query xmlns='yarvel:iq:broadcast:gameinfo'>" +
                                      makeElements("dmaxplayers maxplayers ticketcost totalpot") +
                                      "<timeout>20000</timeout><maxnumofquestions>10</maxnumofquestions>"
                                      "<players><player><playerid>1</playerid><ticketcost>50</ticketcost></player>"
                                      "<player><playerid>2</playerid></player></players></query>",
                                  kTable);
    EXPECT_EQ(joinFields(game->dMaxPlayers, game->maxPlayers, game->ticketCost, game->totalPot),
              "dmaxplayers maxplayers ticketcost totalpot");
    // The timeout is kept as 20000 and not converted to seconds. The sender has lost its resource.
    EXPECT_EQ(joinFields(game->sender, game->timeout, game->maxNumOfQuestions), "12@game.quiz.test 20000 10");
    ASSERT_EQ(game->players.size(), 2);
    // Joined from the id "1" and the price "50". The price of a player is separate from the
    // `ticketcost` of the game, and the second player, who has none, does not inherit it.
    EXPECT_EQ(game->players[0].playerId + game->players[0].ticketCost, "150");
    EXPECT_EQ(game->players[1].playerId + game->players[1].ticketCost, "2");
}

TEST_F(GameTablePushParsing, ReadsTheNameAndStartTimeOfAParty) {
    const auto config = receivePush(
        new game_tasks::PartyConfigListenerTask,
        "<query xmlns='yarvel:iq:broadcast:setpartyconfig'>" + makeElements("party_name near_by") + "</query>", kTable);
    EXPECT_EQ(joinFields(config->sender, config->partyName, config->nearBy), "12@game.quiz.test party_name near_by");

    const auto start = [this](const std::string& children) {
        return receivePush(new game_tasks::PartyStartTimeListenerTask,
                           "<query xmlns='yarvel:iq:broadcast:extendautogamestart'>" + children + "</query>", kTable);
    };
    const auto later = start("<extendtime>60000</extendtime><timetostart>90500</timetostart>");
    // Both times are converted to whole seconds but stored as texts.
    EXPECT_EQ(joinFields(later->sender, later->extendTime, later->timeToStart), "12@game.quiz.test 60 90");
    const auto late = start("<timetostart>-1500</timetostart>");
    // An absent time stays an empty text and does not become "0".
    EXPECT_EQ(late->extendTime, "");
    // A start time in the past stays negative. It is cut towards zero, so -1500 gives -1, where
    // rounding down would give -2.
    EXPECT_EQ(late->timeToStart, "-1");
}

}  // namespace
