#include "talk/xmpp_stanza_parser.h"

#include <expat.h>

#include <functional>
#include <utility>

// Expat 2.9 deprecates functions whose successors are missing in older versions.
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"

namespace buzz {
namespace {

using StopReason = StanzaFramer::StopReason;

constexpr char kSeparator = '\1';  // between namespace and local name; not allowed in XML
constexpr size_t kNameCacheSize = 512;
constexpr size_t kMaxCachedNameLength = 256;

// The limits of a stanza. For comparison: a list of 20,000 friends has 140,000 elements.
constexpr size_t kMaxDepth = 128;             // limits the recursion when a stanza is copied
constexpr size_t kMaxNodes = 400'000;         // elements and attributes
constexpr size_t kMaxBytes = 32 << 20;        // texts, attribute values, and names with their namespaces
constexpr size_t kMaxNamespaceLength = 2048;  // Every name contains a copy of its namespace.

constexpr size_t kMaxHeaderBytes = 64 << 10;
// An expat parser is replaced after this many bytes, because it never frees the names of elements and attributes, and
// the prefixes, that it has read.
constexpr size_t kMaxBytesPerExpatParser = 256 << 10;
constexpr size_t kSmallStanzaBytes = 4096;

size_t LengthOf(const char* text) { return text ? std::string_view(text).size() : 0; }

// Returns whether the error may be only a misused namespace. The stanza can then be skipped. Even a valid stanza can
// cause this error after a server has forwarded it: some servers replace the prefix of <xml:a/> with a declaration of
// its namespace, which XML does not allow.
bool IsNamespaceError(XML_Error error) {
    return error == XML_ERROR_UNBOUND_PREFIX || error == XML_ERROR_UNDECLARING_PREFIX ||
           error == XML_ERROR_RESERVED_PREFIX_XML || error == XML_ERROR_RESERVED_PREFIX_XMLNS ||
           error == XML_ERROR_RESERVED_NAMESPACE_URI || error == XML_ERROR_DUPLICATE_ATTRIBUTE;
}

}  // namespace

XmppStanzaParser::XmppStanzaParser(XmppStanzaParseHandler& handler)
    : handler_(handler), expat_(nullptr, XML_ParserFree), name_cache_(kNameCacheSize) {
    Reset();
}

XmppStanzaParser::~XmppStanzaParser() = default;

void XmppStanzaParser::Reset() {
    framer_ = {};
    header_.clear();
    bytes_since_stanza_boundary_ = 0;
    is_in_stream_ = has_failed_ = false;
    pending_events_ = {};
    ReplaceExpatParser();
}

// Must be called between stanzas or before a new stream. The new expat parser reads the stream header before the
// callbacks are set, so that the header is not reported again.
void XmppStanzaParser::ReplaceExpatParser() {
    expat_.reset(XML_ParserCreateNS("UTF-8", kSeparator));
    XML_Parse(expat_.get(), header_.data(), static_cast<int>(header_.size()), false);
    XML_SetUserData(expat_.get(), this);
    XML_SetStartNamespaceDeclHandler(expat_.get(), OnNamespace);
    XML_SetElementHandler(expat_.get(), OnStartTag, OnEndTag);
    XML_SetCharacterDataHandler(expat_.get(), OnText);

    bytes_read_by_expat_ = stanza_byte_count_ = stanza_node_count_ = 0;
    attributes_.clear();
    open_elements_.clear();
    stanza_.reset();
    is_skipping_stanza_ = false;
}

bool XmppStanzaParser::Parse(const char* bytes, size_t length, bool is_last) {
    DeliverEvents();
    for (std::string_view rest(bytes, length); !rest.empty() && !has_failed_;) {
        is_in_stanza_ = is_in_stream_ && (rest.front() == '<' || !framer_.IsBetweenStanzas());
        const StanzaFramer::ScanResult result = framer_.Scan(rest);
        ProcessChunk(rest.substr(0, result.length), result.stop_reason);
        rest.remove_prefix(result.length);
    }
    if (is_last && IsBuildingElements()) PassToExpat({}, true, false);
    if (is_last && is_skipping_stanza_) StopWithXmlError();
    DeliverEvents();
    return !has_failed_;
}

void XmppStanzaParser::ProcessChunk(std::string_view bytes, StopReason stop_reason) {
    if (!is_in_stream_) {
        if (header_.size() + bytes.size() > kMaxHeaderBytes) return StopWithXmlError();
        header_ += bytes;
    }
    // Inside a large stanza, expat may wait for more bytes before it continues. Otherwise it would read an incomplete
    // token again with every chunk of bytes. At the end of a stanza, expat must not wait, because the server may send
    // more bytes only after it has received our reply.
    bytes_since_stanza_boundary_ =
        stop_reason == StopReason::StanzaBoundary ? 0 : bytes_since_stanza_boundary_ + bytes.size();
    if (!is_skipping_stanza_)
        PassToExpat(bytes, false,
                    stop_reason == StopReason::EndOfInput && bytes_since_stanza_boundary_ > kSmallStanzaBytes);

    if (stop_reason == StopReason::InvalidStream) return StopWithXmlError();
    if (stop_reason == StopReason::TooManyAttributes) return SkipStanza("too many attributes");
    if (stop_reason != StopReason::StanzaBoundary || !is_in_stanza_ || has_failed_) return;
    if (framer_.element_depth() == 1 && (is_skipping_stanza_ || bytes_read_by_expat_ > kMaxBytesPerExpatParser))
        ReplaceExpatParser();
    // If this flag is still set, expat has failed at the end tag of the stream. It cannot have failed in a stanza,
    // because ReplaceExpatParser resets the flag at the end of a skipped stanza.
    if (is_skipping_stanza_) StopWithXmlError();
}

void XmppStanzaParser::PassToExpat(std::string_view bytes, bool is_last, bool may_defer_parsing) {
    bytes_read_by_expat_ += bytes.size();
    XML_SetReparseDeferralEnabled(expat_.get(), may_defer_parsing);
    if (XML_Parse(expat_.get(), bytes.data(), static_cast<int>(bytes.size()), is_last) == XML_STATUS_OK) return;
    if (is_in_stanza_ && HasUnsupportedNameCharacter()) SkipStanza("a name that cannot be read");
    if (is_in_stanza_ && IsNamespaceError(XML_GetErrorCode(expat_.get()))) SkipStanza("a misused namespace");
    if (!is_skipping_stanza_) StopWithXmlError();
}

// Returns whether expat may have failed because of a name that is valid but not supported. XML allows many more
// characters in names than expat does, and also colons at any position. Servers forward such names.
bool XmppStanzaParser::HasUnsupportedNameCharacter() const {
    if (XML_GetErrorCode(expat_.get()) != XML_ERROR_INVALID_TOKEN) return false;
    int at = 0;
    int size = 0;
    const char* const input = XML_GetInputContext(expat_.get(), &at, &size);
    if (!input || at >= size) return false;
    const auto first = static_cast<unsigned char>(input[at]);
    return (first >= 0xC2 && first <= 0xF4) || first == ':' || (at > 0 && input[at - 1] == ':');
}

void XmppStanzaParser::SkipStanza(const char* reason) {
    if (!IsBuildingElements()) return;
    XML_StopParser(expat_.get(), XML_FALSE);
    if (!is_in_stream_) return StopWithXmlError();
    is_skipping_stanza_ = true;
    open_elements_.clear();
    stanza_.reset();
    pending_events_.push(
        {[reason](XmppStanzaParseHandler& handler, const XmlElement*) { handler.OnStanzaSkipped(reason); }});
}

void XmppStanzaParser::StopWithXmlError() {
    if (std::exchange(has_failed_, true)) return;
    pending_events_.push({[](XmppStanzaParseHandler& handler, const XmlElement*) { handler.OnXmlError(); }});
}

// Adds to the size of the stanza. Returns false if the stanza is being skipped, for example because it has become too
// large.
bool XmppStanzaParser::TryAddToStanzaSize(size_t bytes, size_t nodes) {
    stanza_byte_count_ += bytes;
    stanza_node_count_ += nodes;
    if (stanza_byte_count_ > kMaxBytes || stanza_node_count_ > kMaxNodes) SkipStanza("too large");
    return IsBuildingElements();
}

void XmppStanzaParser::DeliverEvents() {
    while (!pending_events_.empty()) {
        const ParserEvent event = std::move(pending_events_.front());
        pending_events_.pop();
        event.deliver(handler_, event.element.get());
    }
}

QName XmppStanzaParser::ParseName(std::string_view text) {
    const auto split = [text] {
        const size_t separator_index = text.find(kSeparator);
        return separator_index == text.npos ? QName("", text)
                                            : QName(text.substr(0, separator_index), text.substr(separator_index + 1));
    };
    if (text.size() > kMaxCachedNameLength) return split();
    CachedName& known = name_cache_[std::hash<std::string_view>()(text) % kNameCacheSize];
    if (known.text != text) known = {std::string(text), split()};
    return known.name;
}

void XmppStanzaParser::OnNamespace(void* self, const char* prefix, const char* name_space) {
    auto& parser = *static_cast<XmppStanzaParser*>(self);
    if (LengthOf(name_space) > kMaxNamespaceLength) parser.SkipStanza("too long a namespace");
    if (!parser.TryAddToStanzaSize(LengthOf(prefix) + LengthOf(name_space), 1)) return;
    parser.attributes_.push_back({prefix ? QName(NS_XMLNS, prefix) : QN_XMLNS, name_space ? name_space : ""});
}

void XmppStanzaParser::OnStartTag(void* self, const char* name, const char** attributes) {
    auto& parser = *static_cast<XmppStanzaParser*>(self);
    if (parser.open_elements_.size() == kMaxDepth) parser.SkipStanza("too deep");
    if (!parser.TryAddToStanzaSize(LengthOf(name), 1)) return;
    for (; *attributes; attributes += 2) {
        if (!parser.TryAddToStanzaSize(LengthOf(attributes[0]) + LengthOf(attributes[1]), 1)) return;
        parser.attributes_.push_back({parser.ParseName(attributes[0]), attributes[1]});
    }
    auto element = std::make_unique<XmlElement>(parser.ParseName(name), std::exchange(parser.attributes_, {}));

    if (!parser.is_in_stream_) {
        parser.is_in_stream_ = true;
        parser.pending_events_.push(
            {[](XmppStanzaParseHandler& handler, const XmlElement* header) { handler.OnStreamStart(*header); },
             std::move(element)});
    } else if (!parser.stanza_) {
        parser.stanza_ = std::move(element);
        parser.open_elements_.push_back(parser.stanza_.get());
    } else {
        parser.open_elements_.push_back(&parser.open_elements_.back()->AddElement(std::move(element)));
    }
}

void XmppStanzaParser::OnEndTag(void* self, const char*) {
    auto& parser = *static_cast<XmppStanzaParser*>(self);
    if (!parser.IsBuildingElements()) return;
    if (parser.open_elements_.empty()) {
        parser.pending_events_.push(
            {[](XmppStanzaParseHandler& handler, const XmlElement*) { handler.OnStreamEnd(); }});
        return;
    }
    parser.open_elements_.pop_back();
    if (!parser.open_elements_.empty()) return;
    parser.stanza_byte_count_ = parser.stanza_node_count_ = 0;
    parser.pending_events_.push(
        {[](XmppStanzaParseHandler& handler, const XmlElement* stanza) { handler.OnStanza(*stanza); },
         std::move(parser.stanza_)});
}

void XmppStanzaParser::OnText(void* self, const char* text, int length) {
    auto& parser = *static_cast<XmppStanzaParser*>(self);
    // Ignore the text between stanzas: it is only white space that keeps the connection alive.
    if (parser.open_elements_.empty() || !parser.TryAddToStanzaSize(length, 0)) return;
    parser.open_elements_.back()->AddText({text, static_cast<size_t>(length)});
}

}  // namespace buzz
