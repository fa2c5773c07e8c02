#pragma once

#include <cstddef>
#include <string_view>

namespace buzz {

// Finds the boundaries of the stanzas in an XML stream. It needs constant memory and does not check whether the XML is
// valid.
//
// XmppStanzaParser uses the boundaries to skip a stanza, which the XML library cannot do. It also replaces the
// library's parser between two stanzas, because that parser never frees the names that it has read.
class StanzaFramer {
public:
    // The maximum length of a tag, comment, processing instruction or reference. The XML library buffers each of them
    // until its end.
    static constexpr size_t kLongestToken = 8 << 20;

    enum class Stop {
        OutOfBytes,
        Border,  // at the beginning or the end of a stanza, or of other markup between stanzas
        // The XML library would need too much memory for the attributes of a tag. May be returned several times for the
        // same tag.
        CrowdedTag,
        Hopeless,  // not XML in UTF-8, or a token is longer than kMaxTokenBytes
    };
    struct Stretch {
        size_t length;
        Stop stop;
    };

    // Reads bytes until there is a reason to stop. The result contains the number of these bytes. The next call must
    // begin with the byte after them.
    Stretch Advance(std::string_view bytes);

    size_t depth() const { return depth_; }  // 1 between two stanzas
    bool IsBetweenStanzas() const { return depth_ <= 1 && (place_ == Place::Text || place_ == Place::Reference); }

private:
    enum class Place { Text, Reference, Opened, Bang, Tag, Value, EndTag, Comment, CData, Instruction };

    Stop Step(char byte);
    Stop StepInTag(char byte);
    Stop StepInValue(char byte);
    Stop StepToEnd(char byte, char mark, int marks_needed);
    void Begin(Place place);
    Stop EndMarkup();

    Place place_ = Place::Text;
    size_t depth_ = 0;
    size_t token_length_ = 0;
    // The number of consecutive end marks before the current position, such as the dashes of "-->".
    int marks_ = 0;
    char quote_ = 0;
    size_t attributes_ = 0;
    size_t value_length_ = 0;
    size_t longest_value_ = 0;
};

}  // namespace buzz
