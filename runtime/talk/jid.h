#pragma once

#include <string>
#include <string_view>

namespace buzz {

// An XMPP address of the form node@domain/resource. Only the domain is required. A text that has no domain, or that
// begins with "@", results in an empty Jid, for which IsValid returns false. The parts keep their spelling, but
// comparisons ignore the case of ASCII letters in the node and the domain.
class Jid {
public:
    Jid() = default;
    explicit Jid(std::string_view text);
    Jid(std::string_view node, std::string_view domain, std::string_view resource);

    const std::string& node() const { return node_; }
    const std::string& domain() const { return domain_; }
    const std::string& resource() const { return resource_; }

    bool IsValid() const { return !domain_.empty(); }
    std::string Str() const;
    Jid BareJid() const { return Jid(node_, domain_, {}); }
    // Returns a key for look-ups, which is the same for all addresses that BareEquals considers equal.
    std::string BareLookupKey() const;

    // Compares the node and the domain, but not the resource.
    bool BareEquals(const Jid& other) const;
    bool operator==(const Jid& other) const { return BareEquals(other) && resource_ == other.resource_; }

private:
    std::string node_;
    std::string domain_;
    std::string resource_;
};

}  // namespace buzz
