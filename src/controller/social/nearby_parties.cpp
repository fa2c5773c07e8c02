#include "controller/social/nearby_parties.h"

#include <algorithm>
#include <charconv>
#include <cstdint>

#include "platform/log.h"
#include "platform/text/split_text.h"

namespace {

constexpr std::size_t kFieldCount = 7;

std::string_view withoutEnd(std::string_view text) { return text.substr(0, text.rfind('|')); }

std::optional<std::int64_t> secondsOf(const std::string& time) {
    std::int64_t seconds = 0;
    if (std::from_chars(time.data(), time.data() + time.size(), seconds).ec != std::errc()) return std::nullopt;
    return seconds;
}

bool isOtherVersion(const NearbyPartyInfoStruct& known, const NearbyPartyInfoStruct& heard) {
    return known.partyCode == heard.partyCode && known.tableId == heard.tableId &&
           known.publishTime != heard.publishTime;
}

// Returns whether the known message about a party is newer than the received one. A known message without a valid time
// counts as older.
bool isNewer(const NearbyPartyInfoStruct& known, const NearbyPartyInfoStruct& heard) {
    const auto knownTime = secondsOf(known.publishTime);
    const auto heardTime = secondsOf(heard.publishTime);
    if (!knownTime || !heardTime) {
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, "YARVEL QUIZ",
                                            "STOD ISSUE EXISTING PARTY TS : %s :: NEW PARTY TS : %s",
                                            known.publishTime.c_str(), heard.publishTime.c_str());
    }
    return knownTime && *knownTime > heardTime.value_or(0);
}

}  // namespace

std::string NearbyPartyInfoStruct::text() const {
    std::string text;
    for (std::string field : {partyAdmin, partyName, partyCode, tableId, publishTime, appTag, publisher}) {
        std::ranges::replace(field, '|', ' ');
        text += field + '|';
    }
    return text;
}

std::optional<NearbyPartyInfoStruct> extNrbyPartyInfo(std::string_view text) {
    const std::vector<std::string> fields = quobi::splitText(text, "|");
    if (fields.size() < kFieldCount) return std::nullopt;
    return NearbyPartyInfoStruct{fields[0], fields[1], fields[2], fields[3], fields[4], fields[5], fields[6]};
}

bool NearbyParties::hear(std::string_view text) {
    text = withoutEnd(text);
    const auto heard = extNrbyPartyInfo(text);
    if (!heard || heard->appTag != NearbyPartyInfoStruct().appTag) return false;
    for (const std::string& stored : std::vector(texts_)) {
        const NearbyPartyInfoStruct known = *extNrbyPartyInfo(stored);
        if (known == *heard) return false;
        if (!isOtherVersion(known, *heard)) continue;
        if (isNewer(known, *heard)) return false;
        std::erase(texts_, stored);
    }
    texts_.emplace_back(text);
    return true;
}

void NearbyParties::lose(std::string_view text) { std::erase(texts_, withoutEnd(text)); }
