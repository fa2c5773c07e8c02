#include "talk/xmpp_stanza_parser.h"

#include <expat.h>

#include <functional>
#include <utility>

namespace buzz {
namespace {

using Stop = StanzaFramer::Stop;

constexpr char kSeparator = '\1';  // between namespace and local name; not allowed in XML
constexpr size_t kKnownNames = 512;
constexpr size_t kLongestKnownName = 256;

// The limits of a stanza. For comparison: a list of 20,000 friends has 140,000 elements.
constexpr size_t kDeepest = 128;            // Copying a deeper stanza could overflow the stack.
constexpr size_t kMostNodes = 400'000;      // elements and attributes
constexpr size_t kMostBytes = 32 << 20;     // texts, attribute values, and names with their namespaces
constexpr size_t kLongestNamespace = 2048;  // Every name contains a copy of its namespace.

constexpr size_t kLongestHeader = 64 << 10;
// An expat parser is replaced after this many bytes, because it never frees the attribute names and prefixes that it
// has read.
constexpr size_t kBytesForOneExpat = 256 << 10;
constexpr size_t kSmallStanza = 4096;

size_t LengthOf(const char* text) { return text ? std::string_view(text).size() : 0; }

// Returns whether the error is only a misused namespace. Such a stanza is still well-formed, so it can be skipped. Even
// a valid stanza can cause this error after a server has forwarded it: some servers replace the prefix of <xml:a/> with
// a declaration of its namespace, which XML does not allow.
bool BreaksRulesOfNamespaces(XML_Error error) {
    return error == XML_ERROR_UNBOUND_PREFIX || error == XML_ERROR_UNDECLARING_PREFIX ||
           error == XML_ERROR_RESERVED_PREFIX_XML || error == XML_ERROR_RESERVED_PREFIX_XMLNS ||
           error == XML_ERROR_RESERVED_NAMESPACE_URI || error == XML_ERROR_DUPLICATE_ATTRIBUTE;
}

}  // namespace

XmppStanzaParser::XmppStanzaParser(XmppStanzaParseHandler& handler)
    : handler_(handler), expat_(nullptr, XML_ParserFree), known_names_(kKnownNames) {
    Reset();
}

XmppStanzaParser::~XmppStanzaParser() = default;

void XmppStanzaParser::Reset() {
    framer_ = {};
    header_.clear();
    since_border_ = 0;
    in_stream_ = failed_ = false;
    reports_ = {};
    RenewExpat();
}

// Must be called between stanzas. The new expat parser reads the stream header before the callbacks are set, so that
// the header is not reported again.
void XmppStanzaParser::RenewExpat() {
    expat_.reset(XML_ParserCreateNS("UTF-8", kSeparator));
    XML_Parse(expat_.get(), header_.data(), static_cast<int>(header_.size()), false);
    XML_SetUserData(expat_.get(), this);
    XML_SetStartNamespaceDeclHandler(expat_.get(), OnNamespace);
    XML_SetElementHandler(expat_.get(), OnStartTag, OnEndTag);
    XML_SetCharacterDataHandler(expat_.get(), OnText);

    fed_ = stanza_bytes_ = stanza_nodes_ = 0;
    attributes_.clear();
    open_.clear();
    stanza_.reset();
    skipping_ = false;
}

bool XmppStanzaParser::Parse(const char* bytes, size_t length, bool last) {
    DeliverReports();
    for (std::string_view rest(bytes, length); !rest.empty() && !failed_;) {
        in_stanza_ = in_stream_ && (rest.front() == '<' || !framer_.IsBetweenStanzas());
        const StanzaFramer::Stretch stretch = framer_.Advance(rest);
        Take(rest.substr(0, stretch.length), stretch.stop);
        rest.remove_prefix(stretch.length);
    }
    if (last && IsBuilding()) Feed({}, true, false);
    if (last && skipping_) Fail();
    DeliverReports();
    return !failed_;
}

void XmppStanzaParser::Take(std::string_view bytes, Stop stop) {
    if (!in_stream_) {
        if (header_.size() + bytes.size() > kLongestHeader) return Fail();
        header_ += bytes;
    }
    // Inside a large stanza, expat may wait for more bytes before it continues. Otherwise it would read an incomplete
    // token again with every chunk of bytes. At the end of a stanza, expat must not wait, because the server may send
    // more bytes only after it has received our reply.
    since_border_ = stop == Stop::Border ? 0 : since_border_ + bytes.size();
    if (!skipping_) Feed(bytes, false, stop == Stop::OutOfBytes && since_border_ > kSmallStanza);

    if (stop == Stop::Hopeless) return Fail();
    if (stop == Stop::CrowdedTag) return Skip("too many attributes");
    if (stop != Stop::Border || !in_stanza_ || failed_) return;
    if (framer_.depth() == 1 && (skipping_ || fed_ > kBytesForOneExpat)) RenewExpat();
    // After a skipped stanza, ReplaceExpatParser has reset this flag. So if the flag is still set, expat has failed at
    // the end tag of the stream, not in a stanza.
    if (skipping_) Fail();
}

void XmppStanzaParser::Feed(std::string_view bytes, bool last, bool may_wait) {
    fed_ += bytes.size();
    XML_SetReparseDeferralEnabled(expat_.get(), may_wait);
    if (XML_Parse(expat_.get(), bytes.data(), static_cast<int>(bytes.size()), last) == XML_STATUS_OK) return;
    if (in_stanza_ && IsStoppedAtForeignLetter()) Skip("a name that cannot be read");
    if (in_stanza_ && BreaksRulesOfNamespaces(XML_GetErrorCode(expat_.get()))) Skip("a misused namespace");
    if (!skipping_) Fail();
}

// Returns whether expat has failed because of a name that is valid but not supported. XML allows many more characters
// in names than expat does, and also colons at any position. Servers forward such names.
bool XmppStanzaParser::IsStoppedAtForeignLetter() const {
    if (XML_GetErrorCode(expat_.get()) != XML_ERROR_INVALID_TOKEN) return false;
    int at = 0;
    int size = 0;
    const char* const input = XML_GetInputContext(expat_.get(), &at, &size);
    if (!input || at >= size) return false;
    const auto first = static_cast<unsigned char>(input[at]);
    return (first >= 0xC2 && first <= 0xF4) || first == ':' || (at > 0 && input[at - 1] == ':');
}

void XmppStanzaParser::Skip(const char* reason) {
    if (!IsBuilding()) return;
    XML_StopParser(expat_.get(), XML_FALSE);
    if (!in_stream_) return Fail();
    skipping_ = true;
    open_.clear();
    stanza_.reset();
    reports_.push({[reason](XmppStanzaParseHandler& handler, const XmlElement*) { handler.StanzaSkipped(reason); }});
}

void XmppStanzaParser::Fail() {
    if (std::exchange(failed_, true)) return;
    reports_.push({[](XmppStanzaParseHandler& handler, const XmlElement*) { handler.XmlError(); }});
}

// Adds to the size of the stanza. Returns false if the stanza is being skipped, for example because it has become too
// large.
bool XmppStanzaParser::Afford(size_t bytes, size_t nodes) {
    stanza_bytes_ += bytes;
    stanza_nodes_ += nodes;
    if (stanza_bytes_ > kMostBytes || stanza_nodes_ > kMostNodes) Skip("too large");
    return IsBuilding();
}

void XmppStanzaParser::DeliverReports() {
    while (!reports_.empty()) {
        const Report report = std::move(reports_.front());
        reports_.pop();
        report.deliver(handler_, report.element.get());
    }
}

QName XmppStanzaParser::NameOf(std::string_view text) {
    const auto split = [text] {
        const size_t border = text.find(kSeparator);
        return border == text.npos ? QName("", text) : QName(text.substr(0, border), text.substr(border + 1));
    };
    if (text.size() > kLongestKnownName) return split();
    KnownName& known = known_names_[std::hash<std::string_view>()(text) % kKnownNames];
    if (known.text != text) known = {std::string(text), split()};
    return known.name;
}

void XmppStanzaParser::OnNamespace(void* self, const char* prefix, const char* name_space) {
    auto& parser = *static_cast<XmppStanzaParser*>(self);
    if (LengthOf(name_space) > kLongestNamespace) parser.Skip("too long a namespace");
    if (!parser.Afford(LengthOf(prefix) + LengthOf(name_space), 1)) return;
    parser.attributes_.push_back({prefix ? QName(NS_XMLNS, prefix) : QN_XMLNS, name_space ? name_space : ""});
}

void XmppStanzaParser::OnStartTag(void* self, const char* name, const char** attributes) {
    auto& parser = *static_cast<XmppStanzaParser*>(self);
    if (parser.open_.size() == kDeepest) parser.Skip("too deep");
    if (!parser.Afford(LengthOf(name), 1)) return;
    for (; *attributes; attributes += 2) {
        if (!parser.Afford(LengthOf(attributes[0]) + LengthOf(attributes[1]), 1)) return;
        parser.attributes_.push_back({parser.NameOf(attributes[0]), attributes[1]});
    }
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
    }
}

void XmppStanzaParser::OnEndTag(void* self, const char*) {
    auto& parser = *static_cast<XmppStanzaParser*>(self);
    if (!parser.IsBuilding()) return;
    if (parser.open_.empty()) {
        parser.reports_.push({[](XmppStanzaParseHandler& handler, const XmlElement*) { handler.EndStream(); }});
        return;
    }
    parser.open_.pop_back();
    if (!parser.open_.empty()) return;
    parser.stanza_bytes_ = parser.stanza_nodes_ = 0;
    parser.reports_.push({[](XmppStanzaParseHandler& handler, const XmlElement* stanza) { handler.Stanza(*stanza); },
                          std::move(parser.stanza_)});
}

void XmppStanzaParser::OnText(void* self, const char* text, int length) {
    auto& parser = *static_cast<XmppStanzaParser*>(self);
    // Ignore the text between stanzas: it is only white space that keeps the connection alive.
    if (parser.open_.empty() || !parser.Afford(length, 0)) return;
    parser.open_.back()->AddText({text, static_cast<size_t>(length)});
}

}  // namespace buzz
