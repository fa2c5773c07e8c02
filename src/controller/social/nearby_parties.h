#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A party that a device publishes to devices nearby. The device sends it as a text message with seven fields, each
// followed by '|'.
struct NearbyPartyInfoStruct {
    std::string partyAdmin;
    std::string partyName;
    std::string partyCode;
    std::string tableId;
    std::string publishTimeSeconds;  // seconds since 1970
    std::string appTag = "yarvelquiz";
    std::string publisherJid;

    // Returns the text message for the devices nearby. Replaces each '|' inside a field with a space, because '|' marks
    // the end of a field.
    std::string toMessage() const;
    bool operator==(const NearbyPartyInfoStruct&) const = default;
};

// Parses a text message from a device nearby. The last '|' may be missing. Returns nullopt if the message contains
// fewer than six '|'.
std::optional<NearbyPartyInfoStruct> extNrbyPartyInfo(std::string_view text);

// The latest message of each party nearby, in the order of their arrival.
class NearbyParties {
public:
    // Adds a message, or replaces the older message of the same party. Returns false if the message is invalid, is from
    // another application, is already stored, or is older than the stored one.
    bool addOrUpdateParty(std::string_view partyMessage);
    void remove(std::string_view message);
    void clear() { partyMessages_.clear(); }

    // Returns the messages without their last '|'.
    const std::vector<std::string>& messages() const { return partyMessages_; }

private:
    std::vector<std::string> partyMessages_;
};
