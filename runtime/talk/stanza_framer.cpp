#include "talk/stanza_framer.h"

#include <algorithm>

namespace buzz {
namespace {

// Limits the memory that the XML library needs for the attributes of one tag. The library stores a copy of the
// namespace with each attribute, and a tag can declare a very long namespace as the value of an attribute. So the
// number of attributes, multiplied by the length of the longest value, must not exceed kMaxTagBytes. The longest value
// counts as at least 1,024 bytes, so a tag can have at most 8,192 attributes.
constexpr size_t kMinCountedValueLength = 1024;
constexpr size_t kMaxTagBytes = StanzaFramer::kMaxTokenBytes;

}  // namespace

StanzaFramer::ScanResult StanzaFramer::Scan(std::string_view bytes) {
    for (size_t at = 0; at < bytes.size(); ++at) {
        if (bytes[at] == '<' && at > 0 && IsBetweenStanzas()) return {at, StopReason::StanzaBoundary};
        const StopReason stop = ProcessByte(bytes[at]);
        if (stop != StopReason::EndOfInput) return {at + 1, stop};
    }
    return {bytes.size(), StopReason::EndOfInput};
}

StanzaFramer::StopReason StanzaFramer::ProcessByte(char byte) {
    // At the start of the stream, a zero byte would make the XML library read the stream as UTF-16.
    if (byte == '\0') return StopReason::InvalidStream;
    if (syntax_state_ != SyntaxState::Text && syntax_state_ != SyntaxState::CData && ++token_length_ > kMaxTokenBytes)
        return StopReason::InvalidStream;
    switch (syntax_state_) {
        case SyntaxState::Text:
        case SyntaxState::Reference:
            if (byte == '<') BeginToken(SyntaxState::MarkupStart);
            if (byte == '&') BeginToken(SyntaxState::Reference);
            if (byte == ';') syntax_state_ = SyntaxState::Text;
            break;
        case SyntaxState::MarkupStart:
            syntax_state_ = byte == '/'   ? SyntaxState::EndTag
                            : byte == '!' ? SyntaxState::DeclarationStart
                            : byte == '?' ? SyntaxState::Instruction
                                          : SyntaxState::StartTag;
            break;
        case SyntaxState::DeclarationStart:
            if (byte != '-' && byte != '[')
                return StopReason::InvalidStream;  // A stream must not contain a document type.
            syntax_state_ = byte == '-' ? SyntaxState::Comment : SyntaxState::CData;
            end_mark_count_ = -1;  // The second dash of "<!--" is not an end mark.
            break;
        case SyntaxState::StartTag:
            return ProcessByteInTag(byte);
        case SyntaxState::AttributeValue:
            return ProcessByteInValue(byte);
        case SyntaxState::EndTag:
            if (byte != '>') break;
            if (element_depth_ > 0) --element_depth_;
            return EndMarkup();
        case SyntaxState::Comment:
            return ProcessByteUntilEndMark(byte, '-', 2);
        case SyntaxState::CData:
            return ProcessByteUntilEndMark(byte, ']', 2);
        case SyntaxState::Instruction:
            return ProcessByteUntilEndMark(byte, '?', 1);
    }
    return StopReason::EndOfInput;
}

StanzaFramer::StopReason StanzaFramer::ProcessByteInTag(char byte) {
    if (byte == '>') {
        if (end_mark_count_ == 0) ++element_depth_;
        return EndMarkup();
    }
    end_mark_count_ = byte == '/' ? 1 : 0;
    if (byte == '"' || byte == '\'') {
        syntax_state_ = SyntaxState::AttributeValue;
        quote_character_ = byte;
        attribute_value_length_ = 0;
    }
    return StopReason::EndOfInput;
}

StanzaFramer::StopReason StanzaFramer::ProcessByteInValue(char byte) {
    if (byte != quote_character_) {
        ++attribute_value_length_;
        return StopReason::EndOfInput;
    }
    syntax_state_ = SyntaxState::StartTag;
    max_attribute_value_length_ =
        std::max({max_attribute_value_length_, attribute_value_length_, kMinCountedValueLength});
    return ++attribute_count_ > kMaxTagBytes / max_attribute_value_length_ ? StopReason::TooManyAttributes
                                                                           : StopReason::EndOfInput;
}

StanzaFramer::StopReason StanzaFramer::ProcessByteUntilEndMark(char byte, char end_mark, int end_mark_length) {
    if (byte == '>' && end_mark_count_ == end_mark_length) return EndMarkup();
    end_mark_count_ = byte == end_mark ? std::min(end_mark_count_ + 1, end_mark_length) : 0;
    return StopReason::EndOfInput;
}

void StanzaFramer::BeginToken(SyntaxState state) {
    syntax_state_ = state;
    token_length_ = 1;
    end_mark_count_ = 0;
    attribute_count_ = 0;
    max_attribute_value_length_ = 0;
}

StanzaFramer::StopReason StanzaFramer::EndMarkup() {
    syntax_state_ = SyntaxState::Text;
    return element_depth_ <= 1 ? StopReason::StanzaBoundary : StopReason::EndOfInput;
}

}  // namespace buzz
