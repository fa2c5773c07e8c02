/*
 * Drives a YarvelGame with network events and checks its state, its players and what it tells its
 * host. The fixture wraps a record in an event and hands it to the game; the game updates itself
 * and calls back into the fake host, where shownEvents and requests collect the results in order.
 * joinTable must run before anything else uses the game, because it creates it. A second call
 * replaces the game but keeps the logs of the host. Time moves only through the clocks of the
 * fixture, so a test decides when a delay ends.
 */
#include "table/yarvel_game.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

#include "engine/device/device_clock.h"
#include "session/friend.h"
#include "table/spare/outgoing_network_event.h"
#include "table/table_delegate.h"
#include "talk/clock.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Type = IncomingNetworkEvent::Type;

constexpr char kTable[] = "t1@game.example";
constexpr char kMe[] = "me@guest.example";

// A fake controller that records the requests of the table.
class FakeTableHost final : public TableDelegate {
public:
    // The pointer is borrowed from me, and it is null once a test has reset me.
    const CFriend* getMineInfo() const override { return me.get(); }
    // Knows a single friend and compares the whole id, so a player such as p1@x has no friend
    // record.
    std::shared_ptr<CFriend> findFriend(const std::string& jid) const override {
        return jid == friendRecord->GetJid().Str() ? friendRecord : nullptr;
    }
    void updateUIOnNetworkEvent(const YarvelAnimations& event) override {
        // The event is stored before the callback runs, because the callback may make the game
        // show further events, which would otherwise come first in the log.
        shownEvents.push_back(event);
        onEventShown(event);
    }
    void activatePlayer(const std::string& player) override { recordRequest("activate " + player); }
    void OnStakesCollected(const std::string& money) override { recordRequest("money " + money); }
    void removePlayerAvatarImageForFbId(const std::string& id) override { recordRequest("forget picture " + id); }
    void GetPlayerInfo(const std::string& table, const std::string& player) override {
        recordRequest(table + " profile " + player);
    }
    engine::Ref<PersistentRequest> SelectAnswer(const std::string& table, const std::string& answer,
                                                const std::string& question) override {
        recordRequest(table + " answer " + answer + " to " + question);
        return engine::create<PersistentRequest>();
    }
    void SendBid(const std::string& table, const std::vector<YarvelCategoryBids>& bids, bool finalBid) override {
        // Only the number of bids is recorded, not their content. A final bid without categories
        // becomes "bids 0 final".
        recordRequest(table + " bids " + std::to_string(bids.size()) + (finalBid ? " final" : ""));
    }
    void leaveGame(const std::string& table) override { recordRequest(table + " leave"); }
    void performChatActionFor(const std::string& table, const std::string& player, const std::string& action) override {
        recordRequest(table + " " + action + " " + player);
    }

    std::vector<UiEvent> shownEventCodes() const {
        std::vector<UiEvent> all;
        for (const YarvelAnimations& event : shownEvents) all.push_back(event.eventCode);
        return all;
    }

    // This id ends in a resource, while kMe in the player lists has none. The game has to
    // recognize the local player all the same.
    std::shared_ptr<CFriend> me = std::make_shared<CFriend>("Me", "GUEST", std::string(kMe) + "/phone", "offline");
    std::shared_ptr<CFriend> friendRecord = std::make_shared<CFriend>("Pal", "pal", "pal@guest.example", "online");
    std::vector<YarvelAnimations> shownEvents;
    std::vector<std::string> requests;
    std::function<void(const YarvelAnimations&)> onEventShown = [](const YarvelAnimations&) {};

private:
    void recordRequest(const std::string& request) { requests.push_back(request); }
};

class GameTable : public testing::Test {
protected:
    // Takes the info by value because it changes it: it sets the table id and appends a playing
    // player for each id, after those that the test has already put into the info.
    void joinTable(const std::vector<std::string>& players, YarvelTableInfoStruct info = {}) {
        info.tableJid = kTable;
        for (const std::string& id : players) info.players.push_back({.playerId = id, .status = STATUS_PLAYING});
        game = std::make_shared<YarvelGame>(host);
        game->initWithTableInfoStruct(info);
    }
    // The record type follows from the argument. The record is moved into shared ownership, so it
    // can live on after this call for as long as an event refers to it.
    template <class Record>
    void receiveEvent(Type type, Record record) {
        game->insertOnIncomingNetworkEvent({type, std::make_shared<Record>(std::move(record))});
    }
    void askTournamentQuestion(int number, const char* correctAnswer) {
        receiveEvent(Type::Question, YarvelQuestion{.correctAnswer = correctAnswer, .questionNumber = number});
    }
    // The count is a text here, while a question carries its number as an int. The game has to
    // bring the two together.
    void receiveTournamentResult(const char* questionsAsked, const char* correctAnswer) {
        receiveEvent(
            Type::TournamentRoundResult,
            YarvelTournamentRoundResult{.playerResult = TournamentPlayerRoundResult{.questionsAsked = questionsAsked},
                                        .correctAnswer = correctAnswer});
    }
    std::vector<std::string> playerIds() const {
        std::vector<std::string> ids;
        for (const auto& player : game->getPlayers()) ids.push_back(player->playerId);
        return ids;
    }
    // The division comes before the conversion, so fractions of a second are dropped: 1500 gives
    // 1.0. This allows exact comparisons with the deadlines of the game.
    static double now() { return static_cast<double>(talk_base::Time() / 1000); }
    // The id must belong to a player whom the game knows, since the result of the search is used
    // without a check. Players who have left can still be asked for until they are taken off the
    // list.
    PLAYER_STATUS statusOf(const std::string& id) const { return game->getPlayerInfoForId(id)->status; }

    engine::TestClock clock;
    // Delays of incoming events are measured with this clock and not with the one above, which a
    // test may set to a different time without ending a delay.
    talk_base::ManualClock sessionClock;
    // Stands before the game because members are destroyed in reverse order. The game refers to
    // the host and must not outlive it.
    FakeTableHost host;
    std::shared_ptr<YarvelGame> game;
};

// The meaning of the timeout depends on the phase. A question keeps its 7 seconds as they were
// sent, whereas 30000 milliseconds of bidding become a point in time, now() + 30. State names must
// match exactly: with a capital letter, "Handle_answers" is an unknown state.
TEST_F(GameTable, ReadsTheOpenQuestionOrBiddingWhenThePlayerJoins) {
    struct Case {
        const char* stateName;
        TableState state;
        const char* question;
        double timeout;
    };
    for (const Case& test : {Case{"handle_answers", TABLE_QUESTION, "Why?", 7},
                             Case{"handle_question_feedback", TABLE_QUESTION_FEEDBACK, "Why?", 7},
                             Case{"broadcast_bid", TABLE_BIDDING, "", now() + 30},
                             Case{"reset_table", TABLE_RESULTS, "", 0}, Case{"Handle_answers", TABLE_UNKNOWN, "", 0}}) {
        SCOPED_TRACE(test.stateName);
        // Each case gets the same question and the same bidding data, so only the name of the
        // state can decide which of them the game reads.
        joinTable({kMe}, {.tableState = test.stateName,
                          .question = YarvelQuestion{.question = "Why?", .totalTimeoutSeconds = 20, .timeout = 7},
                          .biddingCategory = YarvelBiddingCategory{.timeout = 30000}});
        EXPECT_EQ(game->getGameState(), test.state);
        EXPECT_EQ(game->question().questionText, test.question);
        EXPECT_EQ(game->getPhaseTimeoutSeconds(), test.timeout);
    }
    // Joining fills the game directly from the table info. The host hears of it through no event.
    EXPECT_THAT(host.shownEvents, IsEmpty());
}

TEST_F(GameTable, StoresLargeAmountsAndReadsInvalidOnesAsZero) {
    // Five billion does not fit into 32 bits, whose largest unsigned value is 4294967295, so this
    // amount shows any step that uses a narrower type.
    YarvelTableInfoStruct info{.playerCount = "many", .maxPlayers = "6", .money = "5000000000"};
    info.players = {{.playerId = "rich@guest.example", .money = "5000000000"},
                    {.playerId = "odd@guest.example", .money = "lots"}};
    joinTable({}, info);
    EXPECT_EQ(game->getMyMoneyFromGame(), 5'000'000'000);
    EXPECT_EQ(game->getPlayers()[0]->getChipsForGamePlay(), 5'000'000'000);
    EXPECT_EQ(game->getPlayers()[1]->getChipsForGamePlay(), 0);
    // The player count "many" is not a number. The game then reports "unknown" here, while
    // maxPlayers keeps the text it was given.
    EXPECT_EQ(game->getGameInfo()->dMaxPlayers, "unknown");
    EXPECT_EQ(game->getGameInfo()->maxPlayers, "6");
}

TEST_F(GameTable, ListsTheLocalPlayerFirstEvenIfOthersHaveSimilarIds) {
    host.me->SetJid(buzz::Jid(kMe));
    joinTable({"a@guest.example", "home@guest.example", kMe, "acme@guest.example"});
    // The local player and the first one trade places: a moves to the third position, while home
    // and acme stay where they were.
    EXPECT_THAT(playerIds(), ElementsAre(kMe, "home@guest.example", "a@guest.example", "acme@guest.example"));
    EXPECT_EQ(game->getMyStatus(), STATUS_PLAYING);

    // The local player is not at this table, and the similar ids must not be taken for it.
    joinTable({"home@guest.example", "some@guest.example"});
    EXPECT_EQ(game->getMyStatus(), STATUS_NONE);
    EXPECT_EQ(game->getPlayerInfoForFbId("home@guest.example")->playerId, "home@guest.example");
    // The search accepts the whole id or just the part before the @, and gives null if nobody
    // matches.
    EXPECT_EQ(game->getPlayerInfoForFbId("some")->playerId, "some@guest.example");
    EXPECT_EQ(game->getPlayerInfoForFbId("nobody"), nullptr);
}

TEST_F(GameTable, RecognizesTheLocalPlayerAsPartyAdmin) {
    joinTable({kMe}, {.tableOwner = kMe});
    EXPECT_TRUE(game->isPartyAdmin());
    game->setPartyAdmin("pal@guest.example");
    EXPECT_FALSE(game->isPartyAdmin());
    game->setPartyAdmin("");
    // Without a local player the answer has to be false, and nothing may be read through the null
    // pointer.
    host.me = nullptr;
    EXPECT_FALSE(game->isPartyAdmin());
}

TEST_F(GameTable, LatecomerStartsWithAsManyPenaltyLettersAsTheWorstPlayer) {
    joinTable({kMe, "pal@guest.example"});
    game->getPlayerInfoForId("pal@guest.example")->yarvelLetters = "YA";
    // Pal's YA is the worst standing at first, so the latecomer is offered YA. In the second round
    // the latecomer's own YARVE is worse than that and is kept, so leaving and returning does not
    // get rid of letters.
    for (const char* own : {"", "YARVE"}) {
        game->getPlayerInfoForId(kMe)->setStatusAndPenaltyLetters(STATUS_NOT_PLAYING, own);
        // The offer is read before the status changes, because the change to playing is what gives
        // the latecomer these letters.
        const std::string offered = game->penaltyLettersForLatecomer();
        EXPECT_EQ(offered, *own ? own : "YA");
        game->setPlayerStatusForId(kMe, STATUS_PLAYING);
        EXPECT_EQ(game->getPlayerInfoForId(kMe)->yarvelLetters, offered);
    }
}

TEST_F(GameTable, UpdatesItsPlayerListWhenPlayersJoinOrLeave) {
    joinTable({kMe});
    receiveEvent(Type::PlayerJoined, CPPPlayerInfo{.playerId = "pal@guest.example", .playerName = "Pal"});
    EXPECT_EQ(game->getGameState(), TABLE_WAITING);
    // The shown player refers to the very object that the host returned for this id, not to a copy
    // of it.
    EXPECT_EQ(host.shownEvents.back().payload.as<YarvelPlayer>()->friendRecord, host.friendRecord);

    // A second join with a known id updates the existing player. The status changes to watching,
    // but the name stays Pal and no second entry appears.
    receiveEvent(Type::PlayerJoined,
                 CPPPlayerInfo{.playerId = "pal@guest.example", .playerName = "Other", .status = STATUS_WATCHING});
    EXPECT_EQ(game->getPlayerInfoForId("pal@guest.example")->playerName, "Pal");
    EXPECT_EQ(statusOf("pal@guest.example"), STATUS_WATCHING);

    // Letters belong to the player and not to the join event, so they survive another join and are
    // shown with it.
    game->getPlayerInfoForId("pal@guest.example")->yarvelLetters = "YA";
    receiveEvent(Type::PlayerJoined, CPPPlayerInfo{.playerId = "pal@guest.example", .status = STATUS_PLAYING});
    EXPECT_EQ(host.shownEvents.back().payload.as<YarvelPlayer>()->yarvelLetters, "YA");

    // Leaving is shown even for a stranger, which is why two PlayerLeft events are expected below.
    // Only the known player's picture is forgotten, under the part of the id before the @.
    receiveEvent(Type::PlayerLeft, CPPLeaveTableReceived{.leave = "stranger@guest.example"});
    receiveEvent(Type::PlayerLeft, CPPLeaveTableReceived{.leave = "pal@guest.example"});
    EXPECT_THAT(host.requests, ElementsAre("forget picture pal"));
    // The player who left stays on the list until validatePlayers removes the entry, so code that
    // still shows this player can find it.
    EXPECT_THAT(playerIds(), ElementsAre(kMe, "pal@guest.example"));
    game->validatePlayers();
    EXPECT_THAT(playerIds(), ElementsAre(kMe));
    EXPECT_THAT(host.shownEventCodes(), ElementsAre(UiEvent::PlayerJoined, UiEvent::PlayerJoined, UiEvent::PlayerJoined,
                                                    UiEvent::PlayerLeft, UiEvent::PlayerLeft));
}

TEST_F(GameTable, HasTheRightStateInEachPhaseOfAGame) {
    joinTable({"p1@x", kMe, "p2@x", "p3@x", "p4@x"});
    // The info names three of the five players. p3@x is not among them and therefore counts as
    // having left.
    receiveEvent(Type::GameInfo,
                 YarvelGameInfo{.dMaxPlayers = "3", .totalPot = "900", .players = {{kMe}, {"p1@x"}, {"p2@x"}}});
    EXPECT_EQ(game->getGameState(), TABLE_GAME_INFO);
    EXPECT_EQ(game->getTotalPot(), 900);
    EXPECT_EQ(statusOf("p2@x"), STATUS_PLAYING);
    EXPECT_EQ(statusOf("p3@x"), STATUS_LEFT);

    receiveEvent(Type::BiddingCategories, YarvelBiddingCategory{.categories = {{"Art"}, {"Sport"}}, .timeout = 30000});
    EXPECT_EQ(game->getPhaseTimeoutSeconds(), now() + 30);
    // The final categories are added to the bidding data. The two categories offered before
    // remain, and the new money goes on to the host.
    receiveEvent(Type::FinalCategories,
                 YarvelFinalCategories{.categories = {{"Art", "50"}}, .totalBidAmount = 50, .money = "950"});
    EXPECT_EQ(game->getGameState(), TABLE_FINAL_CATEGORIES);
    EXPECT_EQ(game->bidding().biddingCategories.size(), 2u);
    EXPECT_EQ(game->bidding().finalCategoriesTotal, 50);
    EXPECT_THAT(host.requests, ElementsAre("money 950"));

    receiveEvent(Type::Question, YarvelQuestion{.id = "q1", .timeout = 15, .options = {{"Paris"}, {""}, {"Rome"}}});
    EXPECT_EQ(game->getGameState(), TABLE_QUESTION);
    EXPECT_EQ(game->question().options.size(), 2u);
    // The question gives no total time, so its timeout of 15 seconds is also used as the total.
    EXPECT_EQ(game->question().questionTotalTimeout, 15);

    // YARVE is one letter short of the whole word, so p1@x plays on, while YARVEL puts p2@x out.
    // The result for nobody@x adds no player, as the list after the game shows.
    receiveEvent(Type::RoundResult, YarvelRoundResultStruct{.players = {{.player = {"p1@x"}, .yarvel = "YARVE"},
                                                                        {.player = {"p2@x"}, .yarvel = "YARVEL"},
                                                                        {.player = {"nobody@x"}, .yarvel = "Y"}}});
    EXPECT_EQ(game->getGameState(), TABLE_ROUND_RESULT);
    EXPECT_EQ(statusOf("p1@x"), STATUS_PLAYING);
    EXPECT_EQ(statusOf("p2@x"), STATUS_YARVEL);

    receiveEvent(Type::GameResult, YarvelGameResult{.amountWon = 900, .otherPlayers = {{"p1@x"}, {"p2@x"}}});
    EXPECT_EQ(game->getGameState(), TABLE_GAME_RESULT);
    // The game result also clears the list of those who had left, without a call to
    // validatePlayers by the test.
    EXPECT_THAT(playerIds(), ElementsAre(kMe, "p1@x", "p2@x"));

    receiveEvent(Type::GameInfo, YarvelGameInfo{.players = {{kMe}, {"p1@x"}, {"p2@x"}}});
    EXPECT_EQ(game->getPlayerInfoForId("p2@x")->yarvelLetters, "") << "a new game starts without penalty letters";

    // Closing the table changes the state but shows nothing, so the list of events below ends with
    // the second GameInfo.
    receiveEvent(Type::TableClosed, YarvelTableUpdate{});
    EXPECT_EQ(game->getGameState(), TABLE_DESTROYED);
    EXPECT_THAT(host.shownEventCodes(),
                ElementsAre(UiEvent::GameInfo, UiEvent::BiddingCategories, UiEvent::FinalCategories, UiEvent::Question,
                            UiEvent::RoundResult, UiEvent::GameResult, UiEvent::GameInfo));
}

// Both questions have the same correct answer, so the answer alone cannot tell a late result of
// the second question from the result of the third. The count of questions asked has to decide.
TEST_F(GameTable, TournamentRoundResultEndsOnlyTheQuestionItBelongsTo) {
    struct Case {
        const char* state;
        const char* asked;
        const char* answer;
        TableState after;
    };
    // After joining a waiting table, question 3 ends with the count 3, while 2 belongs to the
    // question before it. After joining in ask_question, the count 1 ends question 3 although the
    // numbers differ, provided that the answer matches.
    for (const auto& [state, asked, answer, after] : {Case{"wait_for_players", "3", "True", TABLE_ROUND_RESULT},
                                                      {"wait_for_players", "2", "True", TABLE_QUESTION},
                                                      {"wait_for_players", "", "False", TABLE_QUESTION},
                                                      {"ask_question", "1", "True", TABLE_ROUND_RESULT},
                                                      {"ask_question", "1", "False", TABLE_QUESTION}}) {
        SCOPED_TRACE(testing::Message() << "joined in the state " << state << ", questions asked: " << asked
                                        << ", answer: " << answer);
        joinTable({kMe}, {.tableState = state});
        askTournamentQuestion(2, "True");
        askTournamentQuestion(3, "True");
        receiveTournamentResult(asked, answer);
        EXPECT_EQ(game->getGameState(), after);
    }
}

// The advertisement takes up a question number but is not counted. From then on the count is one
// behind: question 3 ends with 2, and question 4 with 3.
TEST_F(GameTable, AcceptsTournamentRoundResultsAfterAnAdvertisementThatIsNotCounted) {
    joinTable({kMe});
    askTournamentQuestion(1, "True");
    receiveTournamentResult("1", "True");
    askTournamentQuestion(2, "");  // an advertisement
    for (const auto& [number, asked] : {std::pair{3, "2"}, {4, "3"}}) {
        askTournamentQuestion(number, "True");
        EXPECT_EQ(game->getGameState(), TABLE_QUESTION);
        receiveTournamentResult(asked, "True");
        EXPECT_EQ(game->getGameState(), TABLE_ROUND_RESULT) << number;
    }
    askTournamentQuestion(5, "True");
    receiveTournamentResult("3", "True");
    EXPECT_EQ(game->getGameState(), TABLE_QUESTION) << "the result of question 4 was repeated";
}

TEST_F(GameTable, IgnoresDelayedTournamentRoundResultsAfterARejoin) {
    joinTable({kMe}, {.tableState = "ask_question"});
    // Each pair holds the number of a question and the counts that arrive while it is open. Only
    // the last of them ends the question. For question 5, the count 2 repeats the result of
    // question 4, and 3 is its own. Numbers and counts do not run in step here, as the jump from 0
    // to 4 shows.
    const std::pair<int, std::vector<const char*>> resultsOf[] = {
        {0, {"1"}}, {4, {"2"}}, {5, {"2", "3"}}, {6, {"3", "4"}}};
    for (const auto& [number, results] : resultsOf) {
        askTournamentQuestion(number, "True");
        for (const char* asked : results) {
            // Checked before each result, so the second pass proves that the delayed result has
            // left the question open.
            EXPECT_EQ(game->getGameState(), TABLE_QUESTION) << number;
            receiveTournamentResult(asked, "True");
        }
        EXPECT_EQ(game->getGameState(), TABLE_ROUND_RESULT) << number;
    }
}

TEST_F(GameTable, IgnoresARepeatedTournamentRoundResultAfterARejoinBetweenTwoQuestions) {
    // The info tells the game both the last question and its count. That is enough to see that
    // another result with the count 1 is old, even though question 2 has the same answer.
    joinTable({kMe}, {.tableState = "handle_question_feedback",
                      .question = YarvelQuestion{.correctAnswer = "True", .questionNumber = 1},
                      .questionAsked = "1"});
    askTournamentQuestion(2, "True");
    receiveTournamentResult("1", "True");
    EXPECT_EQ(game->getGameState(), TABLE_QUESTION);
    receiveTournamentResult("2", "True");
    EXPECT_EQ(game->getGameState(), TABLE_ROUND_RESULT);
}

TEST_F(GameTable, EventsRemainValidAfterTheTableIsDestroyed) {
    joinTable({kMe});
    receiveEvent(Type::PlayerJoined, CPPPlayerInfo{.playerId = "p1@x", .playerName = "One"});
    receiveEvent(Type::GameResult, YarvelGameResult{.amountWon = 1});
    receiveEvent(Type::GameResult, YarvelGameResult{.amountWon = 2});
    // The log still holds the events, so their payloads must keep the records alive without the
    // game. The two game results also show that a later record does not overwrite an earlier one.
    game = nullptr;
    EXPECT_EQ(host.shownEvents[0].payload.as<YarvelPlayer>()->playerName, "One");
    EXPECT_EQ(host.shownEvents[1].payload.as<YarvelGameResult>()->amountWon, 1);
    // Asking a payload for a type that it does not hold gives null.
    EXPECT_EQ(host.shownEvents[1].payload.as<YarvelQuestion>(), nullptr);
}

TEST_F(GameTable, EventAddedByAnEventHandlerIsHandledAfterTheCurrentEvent) {
    joinTable({kMe});
    host.onEventShown = [this](const YarvelAnimations& event) {
        // The callback also runs for the events that it causes. Without this check each of them
        // would add two more, without end.
        if (event.eventCode != UiEvent::RoundResult) return;
        // The question is added first, yet the answer is shown before it, because that one is
        // inserted. If the question were handled inside this callback, the state below would
        // already be TABLE_QUESTION.
        game->addOnIncomingNetworkEvent({Type::Question, std::make_shared<YarvelQuestion>()});
        receiveEvent(Type::Answer, YarvelAnswer{});
        EXPECT_EQ(game->getGameState(), TABLE_ROUND_RESULT);
    };
    receiveEvent(Type::RoundResult, YarvelRoundResultStruct{});
    EXPECT_THAT(host.shownEventCodes(), ElementsAre(UiEvent::RoundResult, UiEvent::Answer, UiEvent::Question));
}

TEST_F(GameTable, EventsKeepTheirOrderWhenTheSceneDelaysThem) {
    joinTable({kMe});
    // The delay starts as soon as the question is shown, so the two events received after it have
    // to wait.
    host.onEventShown = [this](const YarvelAnimations& event) {
        if (event.eventCode == UiEvent::Question) game->delayIncomingEvents(2000);
    };
    receiveEvent(Type::Question, YarvelQuestion{.id = "q1"});
    receiveEvent(Type::Answer, YarvelAnswer{});
    receiveEvent(Type::RoundResult, YarvelRoundResultStruct{.players = {{.player = {kMe}, .yarvel = "YARVEL"}}});
    // No time has passed yet, so this call must not handle any of the waiting events.
    game->applyIncomingNetworkEvent();
    EXPECT_THAT(host.shownEventCodes(), ElementsAre(UiEvent::Question));
    EXPECT_EQ(game->getMyStatus(), STATUS_PLAYING) << "the scene has not shown the result yet";

    clock.set(1);  // The player changes the phone's clock.
    // The delay ends after 2000 milliseconds on the session clock, whatever the other clock says.
    // A single call then handles both events in the order in which they arrived.
    sessionClock.Advance(2000);
    game->applyIncomingNetworkEvent();
    EXPECT_THAT(host.shownEventCodes(), ElementsAre(UiEvent::Question, UiEvent::Answer, UiEvent::RoundResult));
    EXPECT_EQ(game->getMyStatus(), STATUS_YARVEL);
}

TEST_F(GameTable, CanBeDestroyedByAnEventHandler) {
    joinTable({kMe});
    // The callback gives up the fixture's reference while the game is still busy with the event
    // that led here. The game has to finish that work without relying on this reference.
    host.onEventShown = [this](const YarvelAnimations&) {
        // This event is still waiting when the game is closed, and it must not reach the host any
        // more.
        game->addOnIncomingNetworkEvent({Type::TableShown});
        game->close();
        // A closed table can no longer be left: the call returns false and sends no request.
        EXPECT_FALSE(game->leaveTable());
        game = nullptr;
    };
    receiveEvent(Type::GameInfo, YarvelGameInfo{});
    EXPECT_THAT(host.shownEventCodes(), ElementsAre(UiEvent::GameInfo));
    EXPECT_THAT(host.requests, IsEmpty());
}

TEST_F(GameTable, PassesEachActionOfThePlayerToItsDelegate) {
    joinTable({kMe});
    using Outgoing = OutgoingNetworkEvent::Type;
    // All eight actions are accepted, but only six lead to a request. The gift and the theme leave
    // no trace in the list below.
    for (const OutgoingNetworkEvent& event :
         {OutgoingNetworkEvent{.type = Outgoing::Answer, .targetId = "q1", .answerText = "Paris"},
          {.type = Outgoing::Gift, .targetId = "p1@x"},
          {.type = Outgoing::Theme, .targetId = "dark"},
          {.type = Outgoing::Bid, .finalBid = true},
          {.type = Outgoing::PlayerInfo, .targetId = "p1@x"},
          {.type = Outgoing::BlockChat, .targetId = "p1@x"},
          {.type = Outgoing::UnblockChat, .targetId = "p1@x"},
          {.type = Outgoing::Leave}}) {
        EXPECT_TRUE(applyOutgoingNetworkEvent(*game, event));
    }
    // The answer is still shown after the player has asked to leave. The failed leave carries no
    // record and shows nothing, and the table counts as destroyed in the end.
    receiveEvent(Type::Answer, YarvelAnswer{});
    game->insertOnIncomingNetworkEvent({Type::LeaveFailed});
    EXPECT_THAT(host.requests, ElementsAre("t1@game.example answer Paris to q1", "t1@game.example bids 0 final",
                                           "t1@game.example profile p1@x", "t1@game.example block p1@x",
                                           "t1@game.example unblock p1@x", "t1@game.example leave"));
    EXPECT_THAT(host.shownEventCodes(), ElementsAre(UiEvent::Answer));
    EXPECT_EQ(game->getGameState(), TABLE_DESTROYED);
}

}  // namespace
