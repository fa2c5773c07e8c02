#include "talk/stanza_framer.h"

#include <algorithm>

namespace buzz {
namespace {

// Limits the memory that the XML library needs for the attributes of one tag. The library stores a copy of the
// namespace with each attribute, and a tag can declare a very long namespace as the value of an attribute. So the
// number of attributes, multiplied by the length of the longest value, must not exceed kMaxTagBytes. The longest value
// counts as at least 1,024 bytes, so a tag can have at most 8,192 attributes.
constexpr size_t kShortestValue = 1024;
constexpr size_t kMostTagBytes = StanzaFramer::kLongestToken;

}  // namespace

StanzaFramer::Stretch StanzaFramer::Advance(std::string_view bytes) {
    for (size_t at = 0; at < bytes.size(); ++at) {
        if (bytes[at] == '<' && at > 0 && IsBetweenStanzas()) return {at, Stop::Border};
        const Stop stop = Step(bytes[at]);
        if (stop != Stop::OutOfBytes) return {at + 1, stop};
    }
    return {bytes.size(), Stop::OutOfBytes};
}

StanzaFramer::Stop StanzaFramer::Step(char byte) {
    // A zero byte would make the XML library read the stream as UTF-16.
    if (byte == '\0') return Stop::Hopeless;
    if (place_ != Place::Text && place_ != Place::CData && ++token_length_ > kLongestToken) return Stop::Hopeless;
    switch (place_) {
        case Place::Text:
        case Place::Reference:
            if (byte == '<') Begin(Place::Opened);
            if (byte == '&') Begin(Place::Reference);
            if (byte == ';') place_ = Place::Text;
            break;
        case Place::Opened:
            place_ = byte == '/'   ? Place::EndTag
                     : byte == '!' ? Place::Bang
                     : byte == '?' ? Place::Instruction
                                   : Place::Tag;
            break;
        case Place::Bang:
            if (byte != '-' && byte != '[') return Stop::Hopeless;  // A stream must not contain a document type.
            place_ = byte == '-' ? Place::Comment : Place::CData;
            marks_ = -1;  // The second dash of "<!--" is not an end mark.
            break;
        case Place::Tag:
            return StepInTag(byte);
        case Place::Value:
            return StepInValue(byte);
        case Place::EndTag:
            if (byte != '>') break;
            if (depth_ > 0) --depth_;
            return EndMarkup();
        case Place::Comment:
            return StepToEnd(byte, '-', 2);
        case Place::CData:
            return StepToEnd(byte, ']', 2);
        case Place::Instruction:
            return StepToEnd(byte, '?', 1);
    }
    return Stop::OutOfBytes;
}

StanzaFramer::Stop StanzaFramer::StepInTag(char byte) {
    if (byte == '>') {
        if (marks_ == 0) ++depth_;
        return EndMarkup();
    }
    marks_ = byte == '/' ? 1 : 0;
    if (byte == '"' || byte == '\'') {
        place_ = Place::Value;
        quote_ = byte;
        value_length_ = 0;
    }
    return Stop::OutOfBytes;
}

StanzaFramer::Stop StanzaFramer::StepInValue(char byte) {
    if (byte != quote_) {
        ++value_length_;
        return Stop::OutOfBytes;
    }
    place_ = Place::Tag;
    longest_value_ = std::max({longest_value_, value_length_, kShortestValue});
    return ++attributes_ > kMostTagBytes / longest_value_ ? Stop::CrowdedTag : Stop::OutOfBytes;
}

StanzaFramer::Stop StanzaFramer::StepToEnd(char byte, char mark, int marks_needed) {
    if (byte == '>' && marks_ == marks_needed) return EndMarkup();
    marks_ = byte == mark ? std::min(marks_ + 1, marks_needed) : 0;
    return Stop::OutOfBytes;
}

void StanzaFramer::Begin(Place place) {
    place_ = place;
    token_length_ = 1;
    marks_ = 0;
    attributes_ = 0;
    longest_value_ = 0;
}

StanzaFramer::Stop StanzaFramer::EndMarkup() {
    place_ = Place::Text;
    return depth_ <= 1 ? Stop::Border : Stop::OutOfBytes;
}

}  // namespace buzz
