#pragma once

#include <cstddef>
#include <string_view>

namespace buzz {

// Finds where the stanzas of a stream begin and end, in constant memory and without judging them. It walks ahead of the
// XML library, which can neither pass over a stanza nor forget a name that it has seen.
class StanzaFramer {
public:
    // A tag, a comment, an instruction or a reference: what the XML library holds until its end.
    static constexpr size_t kLongestToken = 8 << 20;

    enum class Stop {
        OutOfBytes,
        Border,      // of the stream's own tag, of a stanza, or of other markup between stanzas
        CrowdedTag,  // in a tag whose attributes would cost far more than its bytes; may come again
        Hopeless,    // no XML in UTF-8, or a token without end
    };
    struct Stretch {
        size_t length;
        Stop stop;
    };

    // Walks up to the next thing worth telling. What follows the stretch is to be given again.
    Stretch Advance(std::string_view bytes);

    size_t depth() const { return depth_; }  // 1 between stanzas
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
    int marks_ = 0;  // how many of those that come before the closing bracket have just passed
    char quote_ = 0;
    size_t attributes_ = 0;
    size_t value_length_ = 0;
    size_t longest_value_ = 0;
};

}  // namespace buzz
