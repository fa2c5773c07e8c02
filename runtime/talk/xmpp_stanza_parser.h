#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <queue>
#include <string>
#include <string_view>
#include <vector>

#include "talk/stanza_framer.h"
#include "talk/xml_element.h"

struct XML_ParserStruct;

namespace buzz {

// Handles the events of the parser. The elements are valid only during the call.
class XmppStanzaParseHandler {
public:
    virtual ~XmppStanzaParseHandler() = default;
    // `header` is the opening tag of the stream, without children.
    virtual void OnStreamStart(const XmlElement& header) = 0;
    virtual void OnStanza(const XmlElement& stanza) = 0;
    virtual void OnStanzaSkipped(const char* /*reason*/) {}
    virtual void OnStreamEnd() = 0;
    // Called only once. The parser then ignores all input until it is reset.
    virtual void OnXmlError() = 0;
};

// Splits the byte stream of an XMPP connection into the stream header and stanzas. Parse calls the handler, but never
// from inside the XML library, so the handler may throw exceptions. The next Parse then continues with the remaining
// events. The handler must neither reset nor delete the parser.
//
// Stanzas may come from other players. So a stanza that is too large or nested too deeply is skipped, and the stream
// continues, unless a single tag is longer than StanzaFramer::kMaxTokenBytes.
class XmppStanzaParser {
public:
    // The handler must outlive the parser.
    explicit XmppStanzaParser(XmppStanzaParseHandler& handler);
    ~XmppStanzaParser();
    XmppStanzaParser(const XmppStanzaParser&) = delete;
    XmppStanzaParser& operator=(const XmppStanzaParser&) = delete;

    // Accepts any number of bytes. `is_last` means that no more bytes will follow. Returns false after an XML error.
    bool Parse(const char* bytes, size_t length, bool is_last);
    // Prepares the parser for a new stream.
    void Reset();

private:
    struct CachedName {
        std::string text;
        QName name;
    };
    struct ParserEvent {
        std::function<void(XmppStanzaParseHandler&, const XmlElement*)> deliver;
        std::unique_ptr<XmlElement> element{};
    };

    static void OnNamespace(void* self, const char* prefix, const char* name_space);
    static void OnStartTag(void* self, const char* name, const char** attributes);
    static void OnEndTag(void* self, const char* name);
    static void OnText(void* self, const char* text, int length);

    void ProcessChunk(std::string_view bytes, StanzaFramer::StopReason stop_reason);
    void PassToExpat(std::string_view bytes, bool is_last, bool may_defer_parsing);
    bool HasUnsupportedNameCharacter() const;
    void ReplaceExpatParser();
    void SkipStanza(const char* reason);
    void StopWithXmlError();
    bool TryAddToStanzaSize(size_t bytes, size_t nodes);
    bool IsBuildingElements() const { return !is_skipping_stanza_ && !has_failed_; }
    QName ParseName(std::string_view text);
    void DeliverEvents();

    XmppStanzaParseHandler& handler_;
    StanzaFramer framer_;
    std::unique_ptr<XML_ParserStruct, void (*)(XML_ParserStruct*)> expat_;
    // The beginning of the stream, up to the end of its opening tag. Each new expat parser reads it first.
    std::string header_;
    size_t bytes_read_by_expat_ = 0;  // bytes that PassToExpat has passed to the current expat parser
    size_t bytes_since_stanza_boundary_ = 0;
    // Avoids parsing the same names again, because nearly all stanzas of the game use the same few hundred names.
    // Indexed by the hash of the name.
    std::vector<CachedName> name_cache_;
    std::vector<XmlAttr> attributes_;  // attributes of the tag that is being read
    std::unique_ptr<XmlElement> stanza_;
    // The stanza and its descendants whose end tag has not been read yet. The outermost element is the first one.
    std::vector<XmlElement*> open_elements_;
    size_t stanza_byte_count_ = 0;
    size_t stanza_node_count_ = 0;
    bool is_in_stanza_ = false;  // whether the current bytes are markup inside the stream, such as a stanza
    bool is_skipping_stanza_ = false;
    bool is_in_stream_ = false;
    bool has_failed_ = false;
    std::queue<ParserEvent> pending_events_;
};

}  // namespace buzz
