/*
 * Checks the rules that decide in which order answer options appear, which power-ups may be used,
 * what is kept of a question in progress and how players are ranked. Cases that depend on chance
 * run over fixed seeds or IDs and collect their results in sets, which are then compared with the
 * permitted results. Two small helpers translate between short strings and lists of options, so
 * that an expected order can be written as a word. Tests based on RulesTest get a data folder and
 * a log recorder of their own, while the plain tests work on values alone.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <set>
#include <utility>

#include "engine/device/device_log.h"
#include "engine/device/settings.h"
#include "fresh_data_folder.h"
#include "play/mini_leaderboard.h"
#include "play/rules/answers.h"
#include "play/rules/option_order.h"
#include "play/rules/player_actions.h"
#include "play/rules/power_up_stock.h"
#include "widgets/players/player_info_holder.h"

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::UnorderedElementsAreArray;

namespace {

// Makes an option for each letter. A digit after a letter sets the position of its option.
std::vector<YarvelOption> makeOptions(std::string_view letters) {
    // Each digit goes to the option made last, so in "a12b" both digits belong to a. The string
    // has to begin with a letter, because back() needs an element.
    std::vector<YarvelOption> options;
    for (const char c : letters) {
        if (c >= '0' && c <= '9') {
            options.back().position += c;
        } else {
            options.push_back({.text = {c}});
        }
    }
    return options;
}

std::vector<std::string> idsOf(const std::vector<PlayerInfoHolderStruct>& players) {
    std::vector<std::string> ids;
    for (const auto& player : players) ids.push_back(player.playerId);
    return ids;
}

std::string joinLetters(const std::vector<YarvelOption>& options) {
    std::string letters;
    for (const YarvelOption& option : options) letters += option.text;
    return letters;
}

class RulesTest : public testing::Test {
protected:
    std::set<std::string> findAllOrders(std::string_view letters, std::string_view right = "a",
                                        std::string_view polled = "") {
        std::set<std::string> orders;
        // The seeds have to be numerous enough to bring up each possible order at least once: four
        // free options alone have 4! = 24 orders.
        for (std::uint32_t seed = 0; seed < 150; ++seed) {
            orders.insert(joinLetters(arrangeOptions(makeOptions(letters), {right, polled}, seed)));
        }
        return orders;
    }

private:
    FreshDataFolder data_;
    engine::LogRecorder quiet_;
};

using OptionOrder = RulesTest;
using FiftyFiftyPowerUp = RulesTest;
using SavedPlayerActions = RulesTest;

TEST_F(OptionOrder, InitialShuffleIsTheSameForTheSameNumberOfOptions) {
    for (const auto& [before, after] :
         {std::pair{"", ""}, {"a", "a"}, {"ab", "ab"}, {"abc", "cab"}, {"abcd", "cadb"}}) {
        auto options = makeOptions(before);
        shuffleOptions(options);
        EXPECT_EQ(joinLetters(options), after);
    }
}

TEST_F(OptionOrder, PinnedOptionsKeepTheirPositions) {
    EXPECT_EQ(findAllOrders("abcd").size(), 24);
    // Positions count from 1, and 0 pins nothing. So a stays second and c fourth, while b and d
    // share the first and third places in both ways.
    EXPECT_THAT(findAllOrders("a2b0c4d"), ElementsAre("badc", "dabc"));
}

TEST_F(OptionOrder, OptionsWithInvalidPositionsAreNotLost) {
    // Both options ask for place 1. The first one gets it, and the other takes the place that is
    // left.
    EXPECT_THAT(findAllOrders("a1b1"), ElementsAre("ab"));
    // Two options have only the places 1 and 2. A position of 4, 9 or 12 therefore leaves its
    // option free, and both orders occur.
    EXPECT_THAT(findAllOrders("a4b"), ElementsAre("ab", "ba"));
    EXPECT_THAT(findAllOrders("a12b9"), ElementsAre("ab", "ba"));
}

TEST_F(OptionOrder, RightAndPolledOptionsAreAlwaysAmongTheFourShownOptions) {
    for (const char polled : std::string_view("abcdef")) {
        // Only four of the six options fit. The right answer is passed as "F" while its option is
        // "f", so the two have to be matched without regard to case. When a or f is polled, it
        // coincides with the pinned or the right option.
        for (const std::string& order : findAllOrders("a1bcdef", "F", {&polled, 1})) {
            EXPECT_EQ(order.size(), 4);
            EXPECT_EQ(order.front(), 'a');
            EXPECT_THAT(order, AllOf(Contains('f'), Contains(polled)));
        }
    }
}

TEST_F(OptionOrder, AdvertisementShowsItsCallToActionFirst) {
    // The call to action and five more options compete for four places, so d and e at the end of
    // the list are dropped.
    const std::string order = joinLetters(arrangeOptions(makeAdvertisementOptions("!", makeOptions("abcde")), {}, 1));
    EXPECT_EQ(order.front(), '!');
    EXPECT_THAT(order, UnorderedElementsAreArray({'!', 'a', 'b', 'c'}));
}

TEST_F(FiftyFiftyPowerUp, DimsAtMostTwoOptionsAndNeverTheRightAnswer) {
    std::set<std::set<std::string>> drawn;
    for (int id = 0; id < 100; ++id) {
        std::vector<YarvelOption> options{{"Oslo"}, {"Bern"}, {"ROME"}, {"Riga"}};
        const auto ruledOut = chooseFiftyFiftyOptions(options, "Rome", std::to_string(id));
        // Reversing the options between two calls with the same ID shows that the choice does not
        // depend on the order in which they are displayed.
        std::ranges::reverse(options);
        EXPECT_EQ(chooseFiftyFiftyOptions(options, "Rome", std::to_string(id)), ruledOut)
            << "when the question is shown again";
        drawn.emplace(ruledOut.begin(), ruledOut.end());
    }
    // Three wrong answers form three pairs, and the 100 IDs have to produce all of them. The inner
    // sets sort their texts, so a pair looks the same whichever option was drawn first.
    EXPECT_THAT(drawn,
                ElementsAre(ElementsAre("Bern", "Oslo"), ElementsAre("Bern", "Riga"), ElementsAre("Oslo", "Riga")));
    // With fewer than two wrong answers, just those that exist are dimmed: one here, and none when
    // the right answer stands alone.
    EXPECT_THAT(chooseFiftyFiftyOptions({{"Yes"}, {"No"}}, "Yes", ""), ElementsAre("No"));
    EXPECT_THAT(chooseFiftyFiftyOptions({{"Yes"}}, "Yes", ""), ElementsAre());
}

TEST_F(SavedPlayerActions, AnswerAndUsedPowerUpsAreRestoredOnlyForTheSameQuestion) {
    struct Case {
        const char* asked;
        const char* table;
        bool sameGame;
        const char* question;
        bool isRestored;
    };
    for (const auto& [asked, table, sameGame, question, isRestored] : {Case{"q17", "t1", true, "q17", true},
                                                                       {"q17", "t1", true, "q18", false},
                                                                       {"q17", "t1", false, "q17", false},
                                                                       {"q17", "t2", true, "q17", false},
                                                                       {"", "t1", true, "", false}}) {
        SCOPED_TRACE(testing::Message() << "question " << asked << ", then " << question << " at " << table);
        // This object still exists when `after` reads the settings, so its changes have to be
        // saved at once and not in a destructor. Passing false discards what the preceding case
        // saved for the same table.
        PlayerActions before;
        before.resetUnlessSameGame("t1", false);
        before.loadForQuestion(asked);
        before.addUsedPowerUp("50-50");
        before.setPressedOption("c");
        before.addUsedPowerUp("2nd chance");
        before.setPressedOption("a | b");
        // A bar and the question's ID follow the option. The option contains a bar itself and must
        // still be read back whole. It has also replaced "c", which was pressed before.
        EXPECT_EQ(engine::settings().getText("currentOptionPressedText"), std::string("a | b|") + asked);

        PlayerActions after;
        after.resetUnlessSameGame(table, sameGame);
        after.loadForQuestion(question);
        // An empty question ID restores nothing, even if the saved ID is empty as well.
        EXPECT_EQ(after.pressedOption(), isRestored ? "a | b" : "");
        EXPECT_EQ(after.usedPowerUps().size(), isRestored ? 2 : 0);
    }
}

TEST(PowerUpStock, AllowsEachPowerUpOncePerQuestion) {
    PowerUpStock stock;
    stock.setList({{.id = "50-50", .count = 2},
                   {.id = "2nd chance", .count = 1},
                   {.id = "public poll", .enabled = false, .count = 1}});
    // Each refusal has its own reason: disabled in the list, no option pressed yet, unknown ID. A
    // refusal must not use up the stock, as the second chance is needed below.
    EXPECT_FALSE(stock.use("public poll"));
    EXPECT_FALSE(stock.use("2nd chance"));
    EXPECT_FALSE(stock.use("magic"));
    EXPECT_TRUE(stock.use("50-50"));
    // One piece is left, but this power-up was already used for the question. enableAllPowerUps()
    // lifts that restriction.
    EXPECT_FALSE(stock.use("50-50"));

    stock.enableAllPowerUps();
    EXPECT_TRUE(stock.canUse("public poll"));
    // A pressed option reverses what is allowed: 50-50 is now blocked, and the second chance
    // becomes available.
    stock.onOptionPressed();
    EXPECT_FALSE(stock.canUse("50-50"));
    EXPECT_TRUE(stock.use("2nd chance"));

    stock.enableAllPowerUps();
    EXPECT_TRUE(stock.canUse("50-50"));
    stock.onOptionPressed();
    EXPECT_FALSE(stock.use("2nd chance")) << "the only second chance was used";
    stock.enableAllPowerUps();
    stock.disableAllPowerUps();
    EXPECT_FALSE(stock.use("50-50"));
    EXPECT_EQ(stock.count("50-50"), 1);
}

TEST(PlayerOrder, ActivePlayersWithTheFewestPenaltyLettersComeFirst) {
    std::vector<PlayerInfoHolderStruct> holders{
        {.playerId = "watcher", .status = STATUS_WATCHING},
        {.playerId = "two letters", .penaltyLetters = "YA"},
        {.playerId = "gone", .penaltyLetters = "YARV", .status = STATUS_LEFT},
        {.playerId = "level 12", .playerLevel = "12"},
        {.playerId = "level 9", .playerLevel = "9"},
        {.playerId = "its equal", .playerLevel = "9"},
    };
    EXPECT_EQ(longestPenaltyLetters(holders), "YA");

    // The single empty row makes the sort reverse equal players, so "its equal" passes "level 9".
    // Levels compare as numbers; as text, "12" would precede "9".
    sortPlayersByStanding(holders, {{}});
    EXPECT_THAT(idsOf(holders), ElementsAre("its equal", "level 9", "level 12", "two letters", "gone", "watcher"));
}

// Compares the order with that of an exchange sort after each row, which also exchanges equal players.
TEST(PlayerOrder, EachRowOfARoundResultReversesTheOrderOfEqualPlayers) {
    // The default seed repeats the same 1000 cases in each run. Five players with 0 to 2 letters
    // always include equal ones.
    std::minstd_rand random;
    const auto randomLetters = [&random] { return std::string(random() % 3, 'Y'); };
    for (int result = 0; result < 1000; ++result) {
        std::vector<PlayerInfoHolderStruct> players(5);
        for (auto& player : players) {
            player.playerId = std::to_string(&player - players.data());
            player.penaltyLetters = randomLetters();
        }
        std::vector<PlayerInfoHolderStruct> expected = players;
        // There may be no rows at all. `expected` then keeps its unsorted order, and the tested
        // function has to leave the players where they are, too.
        std::vector<PenaltyLettersChange> rows(random() % 8);
        for (PenaltyLettersChange& row : rows) {
            row.playerIndex = static_cast<int>(random() % players.size());
            auto& player = players[row.playerIndex];
            const std::string oldLetters = std::exchange(player.penaltyLetters, randomLetters());
            row.addedLetters = static_cast<int>(player.penaltyLetters.size()) - static_cast<int>(oldLetters.size());
            // `players` keeps the order that playerIndex refers to, while `expected` is rearranged
            // after each row. The player therefore has to be found there by ID.
            std::ranges::find(expected, player.playerId, &PlayerInfoHolderStruct::playerId)->penaltyLetters =
                player.penaltyLetters;
            for (auto first = expected.begin(); first != expected.end(); ++first) {
                for (auto second = first + 1; second != expected.end(); ++second) {
                    // For equal players the comparison is false both ways, so x, y becomes y, x
                    // after one row and x, y again after two.
                    if (!compareData(*first, *second)) std::swap(*first, *second);
                }
            }
        }
        sortPlayersByStanding(players, rows);
        ASSERT_EQ(idsOf(players), idsOf(expected)) << rows.size() << " rows";
    }
}

TEST(MiniLeaderboard, FormatsDurationsFromSecondsToDays) {
    EXPECT_EQ(MiniLeaderboard::formatDuration("59"), "59 Seconds");
    EXPECT_EQ(MiniLeaderboard::formatDuration("61"), "1 Min 1 Sec");
    EXPECT_EQ(MiniLeaderboard::formatDuration("3661"), "1 H 1 M 1 S");
    // 90061 is 86400 + 3600 + 60 + 1. The names of the units get shorter as more of them are
    // shown.
    EXPECT_EQ(MiniLeaderboard::formatDuration("90061"), "1 D 1 H 1 M 1 S");
    EXPECT_EQ(MiniLeaderboard::formatDuration("soon"), "0 Seconds");
}

}  // namespace
