/*
 * Turns XML elements of messages into the records that the game uses. Most fields are copied as
 * text, so a missing child becomes an empty string and is not reported as an error. Some readers
 * do more: they convert numbers, flags and states, drop alternate options without text, or turn a
 * remaining time into a deadline. The lists are built with ReadAllNamed, which keeps the order of
 * the elements.
 */
#include "protocol/record_readers.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "engine/device/device_clock.h"
#include "protocol/message_task.h"

namespace buzz {

// Takes the level from `level`, while ReadPlayer takes it from `playerlevel`. The two functions
// therefore fit different elements, and using the wrong one leaves the level empty.
TablePlayer ReadTablePlayer(const XmlElement& player) {
    return {
        .id = player.TextNamed("playerid"),
        .name = player.TextNamed("playername"),
        .level = player.TextNamed("level"),
    };
}

YarvelPlayerStruct ReadPlayer(const XmlElement& player) {
    return {
        .playerId = player.TextNamed("playerid"),
        .name = player.TextNamed("playername"),
        .level = player.TextNamed("playerlevel"),
        .money = player.TextNamed("playermoney"),
        .xp = player.TextNamed("playerxp"),
        .statistics = {.totalWins = player.TextNamed("playertotalwin"),
                       .totalLosses = player.TextNamed("playertotalloss"),
                       .winStreak = player.TextNamed("winstreak"),
                       .lossStreak = player.TextNamed("lossstreak"),
                       .correctAnswers = player.TextNamed("playercorrectq"),
                       .wrongAnswers = player.TextNamed("playerwrongq")},
    };
}

PLAYER_STATUS ReadPlayerStatus(const XmlElement& player) {
    // The position of a text is the numeric value of its status, so the order here must match
    // PLAYER_STATUS. For example, "yarvel" is at index 3 and becomes the status with the value 3.
    static constexpr std::array<std::string_view, 6> kStates = {"",       "playing", "not-playing",
                                                                "yarvel", "left",    "watching"};
    const auto state = std::find(kStates.begin(), kStates.end(), player.TextNamed("player_state"));
    // A missing or empty `player_state` matches the first entry and gives the value 0. A text that
    // is not in the table gives STATUS_NONE.
    return state == kStates.end() ? STATUS_NONE : static_cast<PLAYER_STATUS>(state - kStates.begin());
}

YarvelLeaderInfoStruct ReadLeader(const XmlElement& leader) {
    return {
        .user = leader.TextNamed("user"),
        .name = leader.TextNamed("name"),
        .gender = leader.TextNamed("gender"),
        .hash = leader.TextNamed("hash"),
        .money = leader.TextNamed("money"),
        .level = leader.TextNamed("level"),
    };
}

// The name selects which list of the question is read. ReadQuestion calls this once for `option`
// and once for `alternate_option`, whose elements have the same children.
std::vector<YarvelOption> ReadOptions(const XmlElement& question, std::string_view name) {
    return ReadAllNamed(question, name, [](const XmlElement& option) -> YarvelOption {
        return {
            .text = option.TextNamed("text"),
            .position = option.TextNamed("pos"),
            .callTo = option.TextNamed("option_callto"),
        };
    });
}

YarvelQuestion ReadQuestion(const XmlElement& question) {
    std::vector<YarvelOption> alternates = ReadOptions(question, "alternate_option");
    // Only alternates are filtered. Ordinary options stay in the list even if their text is empty.
    std::erase_if(alternates, [](const YarvelOption& option) { return option.text.empty(); });
    // `timeout` is divided as an integer, which drops the fraction: 15999 becomes 15, and 999
    // becomes 0. `utc_timeout` is passed on undivided, so the two fields must not be treated as
    // the same unit.
    return {
        .type = question.TextNamed("type"),
        .postable = question.TextNamed("postable"),
        .topic = question.TextNamed("topic"),
        .questionClass = question.TextNamed("class"),
        .question = question.TextNamed("question"),
        .id = question.TextNamed("id"),
        .link = question.TextNamed("link"),
        .videoLink = question.TextNamed("video_link"),
        .extraQuestionType = question.TextNamed("extraques_type"),
        .correctAnswer = question.TextNamed("correct_ans"),
        .polledAnswer = question.TextNamed("polled_ans"),
        .questionNumber = NumberNamed(question, "questionNumber"),
        .timeout = NumberNamed<std::int64_t>(question, "timeout") / 1000,
        .answerDeadlineUtc = NumberNamed<std::int64_t>(question, "utc_timeout"),
        .options = ReadOptions(question, "option"),
        .alternateOptions = std::move(alternates),
    };
}

YarvelBiddingCategory ReadBiddingCategory(const XmlElement& offer) {
    const auto read_category = [](const XmlElement& category) -> YarvelCategoryInfo {
        return {
            .name = category.TextNamed("name"),
            .url = category.TextNamed("url"),
            .previousBidAmount = category.TextNamed("previous_bid_amt"),
        };
    };
    // The timeout is read as a whole number and, unlike the one in ReadQuestion, not divided by
    // 1000. The count comes from `listlength` and not from the list that was read, so use the size
    // of `categories` as the bound when accessing its items.
    return {
        .categories = ReadAllNamed(offer, "category", read_category),
        .bidValue = NumberNamed<std::int64_t>(offer, "bidvalue"),
        .timeout = static_cast<double>(NumberNamed(offer, "timeout")),
        .categoryCount = NumberNamed(offer, "listlength"),
    };
}

std::vector<PowerUPStruct> ReadPowerUpOffers(const XmlElement& parent) {
    return ReadAllNamed(parent, "powerup", [](const XmlElement& offer) -> PowerUPStruct {
        // An offer without `enable` counts as enabled. If the element is present, its text must be
        // exactly "true", so "1" or an empty text disables the offer.
        return {
            .id = offer.TextNamed("id"),
            .price = offer.TextNamed("price"),
            .image = offer.TextNamed("image"),
            .enabled = !offer.FirstNamed("enable") || FlagNamed(offer, "enable"),
            .count = NumberNamed(offer, "count"),
        };
    });
}

GameChallengeStruct ReadInvitation(const XmlElement& invitation) {
    // For `destroy`, the presence of the element is what counts. Its text is not read, so even
    // `destroy` with the text "false" sets the flag.
    return {
        .sender = invitation.TextNamed("sender"),
        .senderName = invitation.TextNamed("sendername"),
        .message = invitation.TextNamed("msg"),
        .tableType = invitation.TextNamed("tabletype"),
        .ticketCost = invitation.TextNamed("ticketcost"),
        .gotoUrl = invitation.TextNamed("goto_url"),
        .tablePassword = invitation.TextNamed("table_invite_password"),
        .tableOwner = invitation.TextNamed("table_owner"),
        .destroy = invitation.FirstNamed("destroy") != nullptr,
    };
}

AchievementsInfoStruct ReadAchievement(const XmlElement& achievement) {
    return {
        .name = achievement.TextNamed("name"),
        .title = achievement.TextNamed("title"),
        .money = achievement.TextNamed("money"),
        .xp = achievement.TextNamed("xp"),
        .gpgid = achievement.TextNamed("gpgid"),
        .id = achievement.TextNamed("id"),
        .url = achievement.TextNamed("url"),
    };
}

std::map<int, std::int64_t> ReadLoyaltyBonus(const XmlElement& message) {
    std::map<int, std::int64_t> amounts;
    for (const XmlElement& bonus : message.ChildrenNamed("loyalty_bonus")) {
        // try_emplace keeps the first amount for a day. If day 3 occurs with 100 and then with
        // 200, the map contains 100.
        amounts.try_emplace(NumberNamed(bonus, "day"), NumberNamed<std::int64_t>(bonus, "amount"));
    }
    return amounts;
}

std::vector<PopUpButton> ReadButtons(const XmlElement& parent, std::string_view name) {
    return ReadAllNamed(parent, name, [](const XmlElement& button) -> PopUpButton {
        return {
            .buttontext = button.TextNamed("buttontext"),
            .actionlink = button.TextNamed("actionlink"),
        };
    });
}

AccountDeletionRequest ReadAccountDeletion(const XmlElement& query) {
    AccountDeletionRequest deletion{.button2 = ReadButtons(query, "button2")};
    // Without `time`, both times keep the defaults of the record, and only the buttons are filled
    // in.
    if (const XmlElement* const time = query.FirstNamed("time")) {
        deletion.received_at = engine::unixTime();
        // The message contains a remaining time, which is added to the device's clock: 60 received
        // at 1000 gives the deadline 1060. The clock is read only once, so the difference between
        // the two fields is exactly the time that was sent. Compare the deadline with the same
        // clock.
        deletion.deadline = deletion.received_at + quobi::readDecimalNumber(time->BodyText());
    }
    return deletion;
}

}  // namespace buzz
