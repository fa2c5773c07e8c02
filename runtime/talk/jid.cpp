/*
 * Splits an XMPP address at its first slash and first "@", joins the parts again, and derives a
 * key that ignores ASCII case.
 */
#include "talk/jid.h"

#include <algorithm>

namespace buzz {
namespace {

// Does not depend on the locale, unlike std::tolower, and leaves the bytes of non-ASCII characters
// unchanged.
char LowerCase(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; }

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    return std::ranges::equal(a, b, {}, LowerCase, LowerCase);
}

}  // namespace

Jid::Jid(std::string_view text) {
    // Replaces npos by the text length, because npos + 1 would wrap to 0 and make the whole text
    // the resource. In "a@b/c@d", cutting at the slash first keeps the second "@" in the resource.
    const size_t slash = std::min(text.find('/'), text.size());
    const std::string_view bare = text.substr(0, slash);
    const std::string_view resource = text.substr(std::min(slash + 1, text.size()));
    const size_t at = bare.find('@');
    if (at == 0) return;
    *this = at == bare.npos ? Jid({}, bare, resource) : Jid(bare.substr(0, at), bare.substr(at + 1), resource);
}

Jid::Jid(std::string_view node, std::string_view domain, std::string_view resource) {
    if (domain.empty()) return;
    node_ = node;
    domain_ = domain;
    resource_ = resource;
}

std::string Jid::Str() const {
    std::string text;
    if (!node_.empty()) text = node_ + '@';
    text += domain_;
    if (!resource_.empty()) text += '/' + resource_;
    return text;
}

std::string Jid::BareLookupKey() const {
    std::string key = BareJid().Str();
    std::ranges::transform(key, key.begin(), LowerCase);
    return key;
}

bool Jid::BareEquals(const Jid& other) const {
    return EqualsIgnoringCase(node_, other.node_) && EqualsIgnoringCase(domain_, other.domain_);
}

}  // namespace buzz
