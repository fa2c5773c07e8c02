/*
 * Turns an XML stream into Element trees with the help of expat, and escapes text for output.
 * parseChunk feeds expat, which calls the three static handlers before XML_Parse returns. They
 * keep a stack of open elements: a start tag pushes, text goes to the top, and an end tag pops the
 * element into its parent or, if none is left, into the finished stanzas. Offsets count from the
 * start of the stream, so discarded_byte_count_ must be subtracted to find a place in
 * received_text_.
 */
#include "practice/element.h"

#include <algorithm>
#include <utility>

// Expat 2.9 deprecates functions whose successors are missing in older versions.
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"

namespace practice {
namespace {

// Expat writes this character between the namespace and the local name.
constexpr char separator = '|';
// Elements are copied and destroyed recursively, so a very deep nesting could overflow the stack.
constexpr std::size_t max_nesting_depth = 100;

Element makeElement(std::string_view name) {
    Element element;
    // Searches from the end, because a namespace could itself contain the separator, but a local
    // name cannot.
    const auto cut = name.rfind(separator);
    if (cut != name.npos) element.namespace_uri = name.substr(0, cut);
    // Without a separator, cut is npos, and npos + 1 wraps around to 0, so the whole name is kept.
    // "jabber:client|iq" becomes "iq" in the namespace "jabber:client".
    element.name = name.substr(cut + 1);
    return element;
}

}  // namespace

const Element& Element::operator[](std::string_view child) const {
    // Static, because a reference to it is returned. It has no children, so a chain of lookups
    // ends in an empty text instead of a crash.
    static const Element none;
    const auto found = std::ranges::find(children, child, &Element::name);
    return found == children.end() ? none : *found;
}

std::string Element::attribute(std::string_view name) const {
    const auto found = attributes.find(name);
    // A missing attribute therefore looks the same as an empty one.
    return found == attributes.end() ? "" : found->second;
}

bool Element::isRequest() const { return name == "iq" && (attribute("type") == "get" || attribute("type") == "set"); }

bool Element::isReply() const { return name == "iq" && !isRequest(); }

bool Element::hasTopic(std::string_view topic) const {
    return !isReply() &&
           (name == topic || std::ranges::find(children, topic, &Element::namespace_uri) != children.end());
}

// Goes through the text once and appends to a new one, so the ampersands of the inserted entities
// are not escaped again.
std::string escapeXml(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        switch (c) {
            case '&':
                escaped += "&amp;";
                break;
            case '<':
                escaped += "&lt;";
                break;
            case '>':
                escaped += "&gt;";
                break;
            case '\'':
                escaped += "&apos;";
                break;
            case '"':
                escaped += "&quot;";
                break;
            default:
                escaped += c;
        }
    }
    return escaped;
}

StreamReader::StreamReader() : parser_(XML_ParserCreateNS("UTF-8", separator), XML_ParserFree) {
    // Expat keeps this address for the handlers, so a reader must not be moved after its
    // construction.
    XML_SetUserData(parser_.get(), this);
    XML_SetElementHandler(parser_.get(), onStartElement, onEndElement);
    XML_SetCharacterDataHandler(parser_.get(), onText);
    // Otherwise expat could hold back a complete stanza that has arrived in several chunks.
    XML_SetReparseDeferralEnabled(parser_.get(), XML_FALSE);
}

std::vector<Element> StreamReader::parseChunk(std::string_view chunk) {
    // The chunk must be appended before it is parsed, because onEndElement cuts the source of a
    // stanza out of this text. It is also kept when nothing is parsed any more.
    received_text_ += chunk;
    if (parse_error_.empty() && !has_stream_ended_ &&
        XML_Parse(parser_.get(), chunk.data(), static_cast<int>(chunk.size()), XML_FALSE) == XML_STATUS_ERROR) {
        parse_error_ = XML_ErrorString(XML_GetErrorCode(parser_.get()));
    }
    // Hands over the stanzas and leaves an empty list for the next chunk. Stanzas that were
    // complete before an error in the same chunk are still returned.
    return std::exchange(complete_stanzas_, {});
}

void StreamReader::discardCompleteStanzas() {
    // If the last stanza ended at 500 and 300 bytes are already gone, this removes 200 more. The
    // beginning of an unfinished stanza stays, and a second call in a row removes nothing.
    received_text_ = received_text_.substr(stanza_end_offset_ - discarded_byte_count_);
    discarded_byte_count_ = stanza_end_offset_;
}

void StreamReader::onStartElement(void* user_data, const char* name, const char** attributes) {
    auto& reader = *static_cast<StreamReader*>(user_data);
    auto element = makeElement(name);
    // Expat passes names and values in turn, with a null at the end. Only the local name becomes
    // the key.
    for (; *attributes; attributes += 2) element.attributes[makeElement(attributes[0]).name] = attributes[1];

    // The first start tag is the stream header. It is never pushed, so an empty stack means that
    // the parser is between stanzas.
    if (reader.stream_header_.name.empty()) {
        reader.stream_header_ = std::move(element);
        return;
    }
    // The 101st open element stops the parser for good. XML_Parse then reports an error, which
    // parseChunk stores.
    if (reader.open_elements_.size() >= max_nesting_depth) XML_StopParser(reader.parser_.get(), XML_FALSE);
    if (reader.open_elements_.empty()) reader.stanza_begin_offset_ = XML_GetCurrentByteIndex(reader.parser_.get());
    reader.open_elements_.push_back(std::move(element));
}

void StreamReader::onEndElement(void* user_data, const char*) {
    auto& reader = *static_cast<StreamReader*>(user_data);
    // No stanza is open, so this end tag belongs to the stream header.
    if (reader.open_elements_.empty()) {
        reader.has_stream_ended_ = true;
        return;
    }
    auto element = std::move(reader.open_elements_.back());
    reader.open_elements_.pop_back();
    if (!reader.open_elements_.empty()) {
        reader.open_elements_.back().children.push_back(std::move(element));
        return;
    }
    const auto parser = reader.parser_.get();
    // The index is that of the end tag's first byte, so the length of the tag is added to include
    // it.
    reader.stanza_end_offset_ = XML_GetCurrentByteIndex(parser) + XML_GetCurrentByteCount(parser);
    // With 500 bytes discarded, a stanza from 520 to 600 is found at position 20 with a length of
    // 80.
    element.source = reader.received_text_.substr(reader.stanza_begin_offset_ - reader.discarded_byte_count_,
                                                  reader.stanza_end_offset_ - reader.stanza_begin_offset_);
    reader.complete_stanzas_.push_back(std::move(element));
}

void StreamReader::onText(void* user_data, const char* text, int length) {
    auto& reader = *static_cast<StreamReader*>(user_data);
    // Expat may deliver one text in several pieces, so they are appended. Text between stanzas,
    // such as line breaks, is ignored.
    if (!reader.open_elements_.empty()) reader.open_elements_.back().text.append(text, length);
}

}  // namespace practice
