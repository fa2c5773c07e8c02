#pragma once

#include <cstddef>
#include <memory>
#include <queue>
#include <string>
#include <vector>

#include "talk/xml_element.h"

struct XML_ParserStruct;

namespace buzz {

// Hears what the parser finds. The elements are lent for the call; copy what must stay.
class XmppStanzaParseHandler {
public:
    virtual ~XmppStanzaParseHandler() = default;
    virtual void StartStream(const XmlElement& header) = 0;  // the opening tag: all attributes, no children
    virtual void Stanza(const XmlElement& stanza) = 0;
    virtual void EndStream() = 0;
    virtual void XmlError() = 0;  // once; the parser then ignores its input until it is reset
};

// Cuts the byte stream of an XMPP connection into its header and stanzas. Reports come from inside Parse,
// but never from inside the XML library, so a handler may throw; what was not yet reported follows at the
// next Parse. A handler neither resets nor deletes the parser during a report.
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
        void (*deliver)(XmppStanzaParseHandler&, const XmlElement*);
        std::unique_ptr<XmlElement> element;
    };

    static void OnNamespace(void* self, const char* prefix, const char* name_space);
    static void OnStartTag(void* self, const char* name, const char** attributes);
    static void OnEndTag(void* self, const char* name);
    static void OnText(void* self, const char* text, int length);
    static void OnDoctype(void* self, const char*, const char*, const char*, int);

    const QName& NameOf(const char* text);
    void DeliverReports();

    XmppStanzaParseHandler& handler_;
    std::unique_ptr<XML_ParserStruct, void (*)(XML_ParserStruct*)> expat_;
    std::vector<KnownName> known_names_;  // by hash; the pushes of a game use the same few hundred over and over
    std::vector<XmlAttr> attributes_;     // of the tag that is being read
    std::unique_ptr<XmlElement> stanza_;
    std::vector<XmlElement*> open_;  // the stanza and its open descendants, outermost first
    bool in_stream_ = false;
    bool failed_ = false;
    std::queue<Report> reports_;
};

}  // namespace buzz
