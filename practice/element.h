#pragma once

#include <expat.h>

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The XML parser of the practice server. Except for expat, it shares no code with the client's parser. Otherwise both
// could make the same mistake, and no test would notice it.
namespace practice {

struct Element {
    std::string name;  // without the namespace prefix
    std::string namespace_uri;
    std::map<std::string, std::string, std::less<>> attributes;
    std::string text;
    std::vector<Element> children;
    std::string source;  // the original XML text; set only for whole stanzas

    // Returns the first child with this name, or an empty element. Example: request["query"]["tableid"].text
    const Element& operator[](std::string_view child) const;
    // Returns an empty text if there is no such attribute.
    std::string attribute(std::string_view name) const;

    bool isRequest() const;  // an iq of type "get" or "set"
    bool isReply() const;    // any other iq; normally of type "result" or "error"
    // A topic is the namespace of a child, such as "yarvel:iq:answer", or the name of the stanza, such as "presence".
    // Replies have no topic, because their id identifies them.
    bool hasTopic(std::string_view topic) const;
};

// Escapes a text for an attribute or for the content of an element.
std::string escapeXml(std::string_view text);

// Splits an XML stream into stanzas. The stream can arrive in chunks of any size.
class StreamReader {
public:
    StreamReader();

    // Returns the stanzas that end in this chunk. Nothing is parsed after an XML error or the end of the stream.
    std::vector<Element> parseChunk(std::string_view chunk);

    // Removes everything up to the end of the last complete stanza from the received text, to save memory.
    void discardCompleteStanzas();

    const std::string& receivedText() const { return received_text_; }  // without the discarded part
    const Element& header() const { return stream_header_; }            // the opening tag of the stream
    bool hasStreamEnded() const { return has_stream_ended_; }           // The end tag of the stream has been received.
    const std::string& error() const { return parse_error_; }           // empty unless the parser has failed

private:
    static void onStartElement(void* user_data, const char* name, const char** attributes);
    static void onEndElement(void* user_data, const char* name);
    static void onText(void* user_data, const char* text, int length);

    std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> parser_;
    std::string received_text_;
    std::size_t discarded_byte_count_ = 0;  // the number of bytes removed from the start of the received text
    Element stream_header_;
    // The open elements of the current stanza. The first one is the stanza itself.
    std::vector<Element> open_elements_;
    std::size_t stanza_begin_offset_ = 0;
    std::size_t stanza_end_offset_ = 0;  // the end of the last complete stanza
    std::vector<Element> complete_stanzas_;
    bool has_stream_ended_ = false;
    std::string parse_error_;
};

}  // namespace practice
