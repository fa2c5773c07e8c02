#pragma once

#include <expat.h>

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The practice server's own reading of the wire: it shares no code with the client that it tests.
namespace practice {

struct Element {
    std::string name;   // without its prefix
    std::string space;  // the namespace
    std::map<std::string, std::string, std::less<>> attributes;
    std::string text;
    std::vector<Element> children;
    std::string source;  // of a whole stanza: as it came over the wire

    // The first child of that name, an empty element when there is none: request["query"]["tableid"].text
    const Element& operator[](std::string_view child) const;
    // Empty when there is none.
    std::string attribute(std::string_view name) const;

    bool isRequest() const;  // an iq that waits for an answer
    bool isReply() const;    // an iq that is one
    // A topic is the namespace of a child, or the name of the stanza itself: "yarvel:iq:answer", "presence".
    // Replies have none: they are known by their id.
    bool isAbout(std::string_view topic) const;
};

// For texts that go into an attribute or between tags.
std::string escape(std::string_view text);

// Takes one client's stream apart, in whatever pieces it arrives.
class StreamReader {
public:
    StreamReader();

    // The stanzas that this piece has completed. After an error nothing more is read.
    std::vector<Element> feed(std::string_view piece);

    // Takes the stanzas that are complete out of text().
    void forget();

    const std::string& text() const { return text_; }    // all that came
    const Element& header() const { return header_; }    // the stream's own attributes
    bool ended() const { return ended_; }                // </stream:stream> was read
    const std::string& error() const { return error_; }  // empty while the XML is well formed

private:
    static void onStart(void* self, const char* name, const char** attributes);
    static void onEnd(void* self, const char* name);
    static void onText(void* self, const char* text, int length);

    std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> parser_;
    std::string text_;
    std::size_t forgotten_ = 0;  // bytes that came before the text
    Element header_;
    std::vector<Element> open_;  // the stanza being read, and within it the elements not yet closed
    std::size_t stanza_begin_ = 0;
    std::size_t stanza_end_ = 0;  // of the last complete one
    std::vector<Element> complete_;
    bool ended_ = false;
    std::string error_;
};

}  // namespace practice
