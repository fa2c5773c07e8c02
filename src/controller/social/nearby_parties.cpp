/*
 * Converts a party to a text message and back, and keeps the latest message of each party.
 * Messages are stored as text without their last '|' and parsed again for each comparison. Both
 * adding and removing cut that separator in the same way, so that equal messages have equal texts.
 */
#include "controller/social/nearby_parties.h"

#include <algorithm>
#include <charconv>
#include <cstdint>

#include "platform/log.h"
#include "platform/text/split_text.h"

namespace {

// Must match the number of fields in the struct, in toMessage and in extNrbyPartyInfo.
constexpr std::size_t kFieldCount = 7;

// "a|b|" becomes "a|b", and text without '|' stays whole. Call it once per message: a second call
// would cut off the last field.
std::string_view withoutLastSeparator(std::string_view text) { return text.substr(0, text.rfind('|')); }

std::optional<std::int64_t> parseSeconds(const std::string& time) {
    std::int64_t seconds = 0;
    // Reads leading digits only, so "12x" gives 12. Empty text, text without a number and numbers
    // too large for 64 bits give nullopt.
    if (std::from_chars(time.data(), time.data() + time.size(), seconds).ec != std::errc()) return std::nullopt;
    return seconds;
}

bool isOtherVersion(const NearbyPartyInfoStruct& known, const NearbyPartyInfoStruct& received) {
    // Code and table identify the party. Its name and admin may differ, because they can change
    // between two messages.
    return known.partyCode == received.partyCode && known.tableId == received.tableId &&
           known.publishTimeSeconds != received.publishTimeSeconds;
}

// Returns whether the known message about a party is newer than the received one. A known message without a valid time
// counts as older.
bool isKnownNewer(const NearbyPartyInfoStruct& known, const NearbyPartyInfoStruct& received) {
    const auto knownTime = parseSeconds(known.publishTimeSeconds);
    const auto receivedTime = parseSeconds(received.publishTimeSeconds);
    if (!knownTime || !receivedTime) {
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, "YARVEL QUIZ",
                                            "STOD ISSUE EXISTING PARTY TS : %s :: NEW PARTY TS : %s",
                                            known.publishTimeSeconds.c_str(), received.publishTimeSeconds.c_str());
    }
    // A received message without a valid time counts as 0: a known time of 100 wins over it. If
    // neither time is valid, the result is false and the received message replaces the known one.
    return knownTime && *knownTime > receivedTime.value_or(0);
}

}  // namespace

std::string NearbyPartyInfoStruct::toMessage() const {
    std::string text;
    // Each field is a copy, so replacing '|' does not alter the party: the name "A|B" is sent as
    // "A B". The order must be the one that extNrbyPartyInfo reads.
    for (std::string field : {partyAdmin, partyName, partyCode, tableId, publishTimeSeconds, appTag, publisherJid}) {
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

bool NearbyParties::addOrUpdateParty(std::string_view partyMessage) {
    partyMessage = withoutLastSeparator(partyMessage);
    const auto received = extNrbyPartyInfo(partyMessage);
    // A default-constructed struct supplies this application's own tag for the comparison.
    if (!received || received->appTag != NearbyPartyInfoStruct().appTag) return false;
    // Loops over a copy, because erasing from the stored vector would invalidate the loop's
    // iterators.
    for (const std::string& stored : std::vector(partyMessages_)) {
        // Each stored message was parsed before it was added, so the result is not empty here.
        const NearbyPartyInfoStruct known = *extNrbyPartyInfo(stored);
        if (known == *received) return false;
        if (!isOtherVersion(known, *received)) continue;
        if (isKnownNewer(known, *received)) return false;
        std::erase(partyMessages_, stored);
    }
    // An updated party moves to the end of the list, since its old message was erased and the new
    // one is appended.
    partyMessages_.emplace_back(partyMessage);
    return true;
}

// Compares whole texts. If an older message of a party is reported lost after a newer one has
// replaced it, nothing matches and the newer one stays.
void NearbyParties::remove(std::string_view message) { std::erase(partyMessages_, withoutLastSeparator(message)); }
