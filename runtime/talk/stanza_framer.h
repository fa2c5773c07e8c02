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
    static constexpr size_t kMaxTokenBytes = 8 << 20;

    enum class StopReason {
        EndOfInput,
        StanzaBoundary,  // at the beginning or the end of a stanza, or of other markup outside stanzas
        // The XML library would need too much memory for the attributes of a tag. May be returned several times for the
        // same tag.
        TooManyAttributes,
        InvalidStream,  // a zero byte, a document type, or a token longer than kMaxTokenBytes
    };
    struct ScanResult {
        size_t length;
        StopReason stop_reason;
    };

    // Reads bytes until there is a reason to stop. The result contains the number of these bytes. The next call must
    // begin with the byte after them.
    ScanResult Scan(std::string_view bytes);

    size_t element_depth() const { return element_depth_; }  // 1 between two stanzas
    bool IsBetweenStanzas() const {
        return element_depth_ <= 1 && (syntax_state_ == SyntaxState::Text || syntax_state_ == SyntaxState::Reference);
    }

private:
    enum class SyntaxState {
        Text,
        Reference,
        MarkupStart,
        DeclarationStart,
        StartTag,
        AttributeValue,
        EndTag,
        Comment,
        CData,
        Instruction
    };

    StopReason ProcessByte(char byte);
    StopReason ProcessByteInTag(char byte);
    StopReason ProcessByteInValue(char byte);
    StopReason ProcessByteUntilEndMark(char byte, char end_mark, int end_mark_length);
    void BeginToken(SyntaxState state);
    StopReason EndMarkup();

    SyntaxState syntax_state_ = SyntaxState::Text;
    size_t element_depth_ = 0;
    size_t token_length_ = 0;
    // The number of consecutive end marks before the current position, such as the dashes of "-->".
    int end_mark_count_ = 0;
    char quote_character_ = 0;
    size_t attribute_count_ = 0;
    size_t attribute_value_length_ = 0;
    size_t max_attribute_value_length_ = 0;
};

}  // namespace buzz
