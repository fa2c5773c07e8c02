#include "practice/element.h"

#include <algorithm>
#include <utility>

namespace practice {
namespace {

// Expat writes this character between the namespace and the local name.
constexpr char separator = '|';
// Elements are copied and destroyed recursively, so a deeper nesting could overflow the stack.
constexpr std::size_t deepest_nesting = 100;

Element named(std::string_view name) {
    Element element;
    const auto cut = name.rfind(separator);
    if (cut != name.npos) element.space = name.substr(0, cut);
    element.name = name.substr(cut + 1);
    return element;
}

}  // namespace

const Element& Element::operator[](std::string_view child) const {
    static const Element none;
    const auto found = std::ranges::find(children, child, &Element::name);
    return found == children.end() ? none : *found;
}

std::string Element::attribute(std::string_view name) const {
    const auto found = attributes.find(name);
    return found == attributes.end() ? "" : found->second;
}

bool Element::isRequest() const { return name == "iq" && (attribute("type") == "get" || attribute("type") == "set"); }

bool Element::isReply() const { return name == "iq" && !isRequest(); }

bool Element::isAbout(std::string_view topic) const {
    return !isReply() && (name == topic || std::ranges::find(children, topic, &Element::space) != children.end());
}

std::string escape(std::string_view text) {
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
    XML_SetUserData(parser_.get(), this);
    XML_SetElementHandler(parser_.get(), onStart, onEnd);
    XML_SetCharacterDataHandler(parser_.get(), onText);
    // Otherwise expat could hold back a complete stanza that has arrived in several chunks.
    XML_SetReparseDeferralEnabled(parser_.get(), XML_FALSE);
}

std::vector<Element> StreamReader::feed(std::string_view piece) {
    text_ += piece;
    if (error_.empty() && !ended_ &&
        XML_Parse(parser_.get(), piece.data(), static_cast<int>(piece.size()), XML_FALSE) == XML_STATUS_ERROR) {
        error_ = XML_ErrorString(XML_GetErrorCode(parser_.get()));
    }
    return std::exchange(complete_, {});
}

void StreamReader::forget() {
    text_ = text_.substr(stanza_end_ - forgotten_);
    forgotten_ = stanza_end_;
}

void StreamReader::onStart(void* self, const char* name, const char** attributes) {
    auto& reader = *static_cast<StreamReader*>(self);
    auto element = named(name);
    for (; *attributes; attributes += 2) element.attributes[named(attributes[0]).name] = attributes[1];

    if (reader.header_.name.empty()) {
        reader.header_ = std::move(element);
        return;
    }
    if (reader.open_.size() >= deepest_nesting) XML_StopParser(reader.parser_.get(), XML_FALSE);
    if (reader.open_.empty()) reader.stanza_begin_ = XML_GetCurrentByteIndex(reader.parser_.get());
    reader.open_.push_back(std::move(element));
}

void StreamReader::onEnd(void* self, const char*) {
    auto& reader = *static_cast<StreamReader*>(self);
    if (reader.open_.empty()) {
        reader.ended_ = true;
        return;
    }
    auto element = std::move(reader.open_.back());
    reader.open_.pop_back();
    if (!reader.open_.empty()) {
        reader.open_.back().children.push_back(std::move(element));
        return;
    }
    const auto parser = reader.parser_.get();
    reader.stanza_end_ = XML_GetCurrentByteIndex(parser) + XML_GetCurrentByteCount(parser);
    element.source =
        reader.text_.substr(reader.stanza_begin_ - reader.forgotten_, reader.stanza_end_ - reader.stanza_begin_);
    reader.complete_.push_back(std::move(element));
}

void StreamReader::onText(void* self, const char* text, int length) {
    auto& reader = *static_cast<StreamReader*>(self);
    if (!reader.open_.empty()) reader.open_.back().text.append(text, length);
}

}  // namespace practice
