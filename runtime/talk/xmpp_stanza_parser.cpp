#include "talk/xmpp_stanza_parser.h"

#include <expat.h>

#include <functional>
#include <utility>

namespace buzz {
namespace {

constexpr char kSeparator = '\n';  // between namespace and local name; a URI cannot hold it
constexpr size_t kKnownNames = 512;
constexpr size_t kDeepest = 128;  // elements are copied, printed and freed by recursion

}  // namespace

XmppStanzaParser::XmppStanzaParser(XmppStanzaParseHandler& handler)
    : handler_(handler), expat_(nullptr, XML_ParserFree), known_names_(kKnownNames) {
    Reset();
}

XmppStanzaParser::~XmppStanzaParser() = default;

void XmppStanzaParser::Reset() {
    expat_.reset(XML_ParserCreateNS("UTF-8", kSeparator));
    XML_SetUserData(expat_.get(), this);
    XML_SetStartNamespaceDeclHandler(expat_.get(), OnNamespace);
    XML_SetElementHandler(expat_.get(), OnStartTag, OnEndTag);
    XML_SetCharacterDataHandler(expat_.get(), OnText);
    XML_SetStartDoctypeDeclHandler(expat_.get(), OnDoctype);
    // Else the end of a stanza may wait for bytes that the server sends only after our answer.
    XML_SetReparseDeferralEnabled(expat_.get(), XML_FALSE);

    attributes_.clear();
    open_.clear();
    stanza_.reset();
    in_stream_ = false;
    failed_ = false;
    reports_ = {};
}

bool XmppStanzaParser::Parse(const char* bytes, size_t length, bool last) {
    DeliverReports();
    if (failed_) return false;
    if (XML_Parse(expat_.get(), bytes, static_cast<int>(length), last) != XML_STATUS_OK) {
        failed_ = true;
        reports_.push({[](XmppStanzaParseHandler& handler, const XmlElement*) { handler.XmlError(); }, nullptr});
    }
    DeliverReports();
    return !failed_;
}

void XmppStanzaParser::DeliverReports() {
    while (!reports_.empty()) {
        const Report report = std::move(reports_.front());
        reports_.pop();
        report.deliver(handler_, report.element.get());
    }
}

const QName& XmppStanzaParser::NameOf(const char* text) {
    const std::string_view full(text);
    KnownName& known = known_names_[std::hash<std::string_view>()(full) % kKnownNames];
    if (known.text != full) {
        const size_t border = full.find(kSeparator);
        known.text = full;
        known.name = border == full.npos ? QName("", full) : QName(full.substr(0, border), full.substr(border + 1));
    }
    return known.name;
}

void XmppStanzaParser::OnNamespace(void* self, const char* prefix, const char* name_space) {
    auto& parser = *static_cast<XmppStanzaParser*>(self);
    parser.attributes_.push_back({prefix ? QName(NS_XMLNS, prefix) : QN_XMLNS, name_space ? name_space : ""});
}

void XmppStanzaParser::OnStartTag(void* self, const char* name, const char** attributes) {
    auto& parser = *static_cast<XmppStanzaParser*>(self);
    for (; *attributes; attributes += 2) parser.attributes_.push_back({parser.NameOf(attributes[0]), attributes[1]});
    auto element = std::make_unique<XmlElement>(parser.NameOf(name), std::exchange(parser.attributes_, {}));

    if (!parser.in_stream_) {
        parser.in_stream_ = true;
        parser.reports_.push(
            {[](XmppStanzaParseHandler& handler, const XmlElement* header) { handler.StartStream(*header); },
             std::move(element)});
    } else if (!parser.stanza_) {
        parser.stanza_ = std::move(element);
        parser.open_.push_back(parser.stanza_.get());
    } else {
        parser.open_.push_back(&parser.open_.back()->AddElement(std::move(element)));
        if (parser.open_.size() > kDeepest) XML_StopParser(parser.expat_.get(), XML_FALSE);
    }
}

void XmppStanzaParser::OnEndTag(void* self, const char*) {
    auto& parser = *static_cast<XmppStanzaParser*>(self);
    if (parser.open_.empty()) {
        parser.reports_.push(
            {[](XmppStanzaParseHandler& handler, const XmlElement*) { handler.EndStream(); }, nullptr});
        return;
    }
    parser.open_.pop_back();
    if (!parser.open_.empty()) return;
    parser.reports_.push({[](XmppStanzaParseHandler& handler, const XmlElement* stanza) { handler.Stanza(*stanza); },
                          std::move(parser.stanza_)});
}

void XmppStanzaParser::OnText(void* self, const char* text, int length) {
    auto& parser = *static_cast<XmppStanzaParser*>(self);
    // Between stanzas stands only the white space that keeps a connection alive.
    if (!parser.open_.empty()) parser.open_.back()->AddText({text, static_cast<size_t>(length)});
}

void XmppStanzaParser::OnDoctype(void* self, const char*, const char*, const char*, int) {
    XML_StopParser(static_cast<XmppStanzaParser*>(self)->expat_.get(), XML_FALSE);
}

}  // namespace buzz
