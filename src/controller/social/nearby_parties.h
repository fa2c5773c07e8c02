#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What a device says to those close by about its party. On the air these are seven fields, each ended by '|'.
struct NearbyPartyInfoStruct {
    std::string partyAdmin;
    std::string partyName;
    std::string partyCode;
    std::string tableId;
    std::string publishTime;  // seconds since 1970
    std::string appTag = "yarvelquiz";
    std::string publisher;

    // A '|' inside a field becomes a blank.
    std::string text() const;
    bool operator==(const NearbyPartyInfoStruct&) const = default;
};

// The last '|' may be missing. Nothing when there are fewer than seven fields.
std::optional<NearbyPartyInfoStruct> extNrbyPartyInfo(std::string_view text);

// The parties that are being heard, in the order of their arrival, each in its newest version.
class NearbyParties {
public:
    // False when the text is not ours, is known already, or is older than what is known of its party.
    bool hear(std::string_view text);
    void lose(std::string_view text);
    void clear() { texts_.clear(); }

    // Without their last '|'.
    const std::vector<std::string>& texts() const { return texts_; }

private:
    std::vector<std::string> texts_;
};
