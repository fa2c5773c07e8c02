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

// Hears what the parser finds. The elements are lent for the call; copy what must stay.
class XmppStanzaParseHandler {
public:
    virtual ~XmppStanzaParseHandler() = default;
    virtual void StartStream(const XmlElement& header) = 0;  // the opening tag: all attributes, no children
    virtual void Stanza(const XmlElement& stanza) = 0;
    virtual void StanzaSkipped(const char* /*reason*/) {}
    virtual void EndStream() = 0;
    virtual void XmlError() = 0;  // once; the parser then ignores its input until it is reset
};

// Cuts the byte stream of an XMPP connection into its header and stanzas. Reports come from inside Parse,
// but never from inside the XML library, so a handler may throw; what was not yet reported follows at the
// next Parse. A handler neither resets nor deletes the parser during a report.
//
// Other players' stanzas come this way, so one that is too deep or too large is passed over, and the stream goes on.
class XmppStanzaParser {
public:
    explicit XmppStanzaParser(XmppStanzaParseHandler& handler);  // must outlive the parser
    ~XmppStanzaParser();
    XmppStanzaParser(const XmppStanzaParser&) = delete;
    XmppStanzaParser& operator=(const XmppStanzaParser&) = delete;

    // Takes pieces of any size; `last` says that nothing follows. False after an XML error.
    bool Parse(const char* bytes, size_t length, bool last);
    void Reset();  // a new stream begins

private:
    struct KnownName {
        std::string text;
        QName name;
    };
    struct Report {
        std::function<void(XmppStanzaParseHandler&, const XmlElement*)> deliver;
        std::unique_ptr<XmlElement> element{};
    };

    static void OnNamespace(void* self, const char* prefix, const char* name_space);
    static void OnStartTag(void* self, const char* name, const char** attributes);
    static void OnEndTag(void* self, const char* name);
    static void OnText(void* self, const char* text, int length);

    void Take(std::string_view bytes, StanzaFramer::Stop stop);
    void Feed(std::string_view bytes, bool last, bool may_wait);
    bool IsStoppedAtForeignLetter() const;
    void RenewExpat();
    void Skip(const char* reason);
    void Fail();
    bool Afford(size_t bytes, size_t nodes);
    bool IsBuilding() const { return !skipping_ && !failed_; }
    QName NameOf(std::string_view text);
    void DeliverReports();

    XmppStanzaParseHandler& handler_;
    StanzaFramer framer_;
    std::unique_ptr<XML_ParserStruct, void (*)(XML_ParserStruct*)> expat_;
    std::string header_;  // the stream's opening tag as it came, with which each new expat begins
    size_t fed_ = 0;      // bytes that this expat has had
    size_t since_border_ = 0;
    std::vector<KnownName> known_names_;  // by hash; the pushes of a game use the same few hundred over and over
    std::vector<XmlAttr> attributes_;     // of the tag that is being read
    std::unique_ptr<XmlElement> stanza_;
    std::vector<XmlElement*> open_;  // the stanza and its open descendants, outermost first
    size_t stanza_bytes_ = 0;
    size_t stanza_nodes_ = 0;
    bool in_stanza_ = false;  // the bytes that expat is given
    bool skipping_ = false;
    bool in_stream_ = false;
    bool failed_ = false;
    std::queue<Report> reports_;
};

}  // namespace buzz
