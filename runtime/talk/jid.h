#pragma once

#include <string>
#include <string_view>

namespace buzz {

// An XMPP address, node@domain/resource, of which only the domain must be there. What is no address gives
// the empty Jid: invalid, all its texts "". Texts keep their spelling; comparisons ignore the ASCII letter
// case of node and domain.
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
    std::string BareKey() const;  // for look-ups: the same for all that are equal, whatever the resources

    bool BareEquals(const Jid& other) const;  // whatever the resources
    bool operator==(const Jid& other) const { return BareEquals(other) && resource_ == other.resource_; }

private:
    std::string node_;
    std::string domain_;
    std::string resource_;
};

}  // namespace buzz
