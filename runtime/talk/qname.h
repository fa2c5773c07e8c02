#pragma once

#include <string_view>
#include <type_traits>
#include <utility>

namespace buzz {

// The name of an XML element or attribute: a namespace and a local name.
//
// Define known names as constants, such as `constexpr QName kBid(kNamespace, "bid")`. A constant refers to its string
// literals and needs no initialization at run time. A name that is created at run time stores its own strings, which
// its copies share.
class QName {
public:
    constexpr QName() = default;
    constexpr QName(std::string_view name_space, std::string_view local_part)
        : namespace_(name_space), local_part_(local_part) {
        if (!std::is_constant_evaluated()) CopyStrings();
    }
    constexpr QName(const QName& other)
        : namespace_(other.namespace_), local_part_(other.local_part_), shared_strings_(other.shared_strings_) {
        if (shared_strings_) AddReference();
    }
    constexpr QName(QName&& other) noexcept
        : namespace_(std::exchange(other.namespace_, {})),
          local_part_(std::exchange(other.local_part_, {})),
          shared_strings_(std::exchange(other.shared_strings_, nullptr)) {}
    constexpr QName& operator=(QName other) noexcept {
        std::swap(namespace_, other.namespace_);
        std::swap(local_part_, other.local_part_);
        std::swap(shared_strings_, other.shared_strings_);
        return *this;
    }
    constexpr ~QName() {
        if (shared_strings_) ReleaseReference();
    }

    constexpr std::string_view Namespace() const { return namespace_; }
    constexpr std::string_view LocalPart() const { return local_part_; }

    // Compares the local names first because sibling elements usually have the same namespace.
    friend constexpr bool operator==(const QName& a, const QName& b) {
        return a.local_part_ == b.local_part_ && a.namespace_ == b.namespace_;
    }

private:
    struct SharedStrings;

    void CopyStrings();
    void AddReference() const;
    void ReleaseReference();

    std::string_view namespace_;
    std::string_view local_part_;
    SharedStrings* shared_strings_ = nullptr;  // null for a constant
};

inline constexpr std::string_view NS_XML = "http://www.w3.org/XML/1998/namespace";  // the namespace of xml:lang
// the namespace of declarations such as xmlns:stream
inline constexpr std::string_view NS_XMLNS = "http://www.w3.org/2000/xmlns/";
inline constexpr QName QN_XMLNS("", "xmlns");

}  // namespace buzz
