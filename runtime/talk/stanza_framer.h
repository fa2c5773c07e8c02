#pragma once

#include <cstddef>
#include <string_view>

namespace buzz {

// Finds the boundaries of the stanzas in an XML stream. It needs constant memory and does not check whether the XML is
// valid. It reads the bytes before the XML library does, because that library can neither skip a stanza nor free the
// names that it has read.
class StanzaFramer {
public:
    // The maximum length of a tag, comment, processing instruction or reference. The XML library buffers each of them
    // until its end.
    static constexpr size_t kLongestToken = 8 << 20;

    enum class Stop {
        OutOfBytes,
        Border,      // before or after a stanza, a tag of the stream itself, or other markup between stanzas
        CrowdedTag,  // in a tag whose attributes would need far more memory than its bytes; may be returned repeatedly
        Hopeless,    // not XML in UTF-8, or longer than kMaxTokenBytes without an end
    };
    struct Stretch {
        size_t length;
        Stop stop;
    };

    // Reads bytes until there is a reason to stop. The caller must pass the bytes after the result's `length` again.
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
