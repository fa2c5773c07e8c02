#include "talk/xml_printer.h"

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <ostream>
#include <set>
#include <string>
#include <tuple>
#include <utility>

namespace buzz {
namespace {

// Returns the number of bytes of the first character, or 0 if XML does not allow that character.
size_t CharacterLength(std::string_view text) {
    const auto byte = [&](size_t i) -> uint32_t { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0; };
    const uint32_t first = byte(0);
    if (first < 0x80) return first >= 0x20 || first == '\t' || first == '\n' || first == '\r' ? 1 : 0;

    const size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
    uint32_t code = first & (0xFFu >> (length + 1));
    for (size_t i = 1; i < length; ++i) {
        if ((byte(i) & 0xC0) != 0x80) return 0;
        code = code << 6 | (byte(i) & 0x3F);
    }
    constexpr uint32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool surrogate = code >= 0xD800 && code <= 0xDFFF;
    const bool allowed = first >= 0xC2 && first < 0xF8 && code >= kSmallest[length] && code <= 0x10FFFF && !surrogate &&
                         code != 0xFFFE && code != 0xFFFF;
    return allowed ? length : 0;
}

// Returns the escape sequence for the character, or "" if none is needed. An XML reader converts line breaks and tabs
// in attributes to spaces, and every carriage return to a line feed, unless they are escaped as numbers.
std::string_view EscapeSequenceFor(char c, bool in_attribute) {
    switch (c) {
        case '&':
            return "&amp;";
        case '<':
            return "&lt;";
        case '>':
            return "&gt;";
        case '"':
            return "&quot;";
        case '\r':
            return "&#13;";
        case '\n':
            return in_attribute ? "&#10;" : "";
        case '\t':
            return in_attribute ? "&#9;" : "";
        default:
            return {};
    }
}

// The namespaces that are declared at the current element. Prefixes and namespaces are found without a linear search.
// Otherwise another player could slow down the game with a stanza that has thousands of declarations.
class DeclaredNamespaces {
public:
    size_t size() const { return declared_.size(); }
    const NamespaceDeclaration& newest() const { return declared_.back().entry; }

    void Declare(const NamespaceDeclaration& entry) {
        declared_.push_back({entry, Bind(entry.prefix, entry.name_space)});
    }

    void RemoveAllAfter(size_t size) {
        for (; declared_.size() > size; declared_.pop_back())
            Bind(newest().prefix, declared_.back().previous_namespace);
    }

    std::optional<std::string_view> NamespaceOf(std::string_view prefix) const {
        const auto found = namespaces_.find(prefix);
        return found == namespaces_.end() ? std::nullopt : found->second;
    }

    // Returns the shortest prefix, so that a received stanza does not grow when it is sent back.
    std::optional<std::string_view> PrefixOf(std::string_view name_space, bool default_counts) const {
        const auto found = prefixes_.lower_bound({name_space, default_counts ? 0 : 1, ""});
        if (found == prefixes_.end() || std::get<0>(*found) != name_space) return std::nullopt;
        return std::get<2>(*found);
    }

private:
    using BoundNamespace = std::optional<std::string_view>;
    struct Declaration {
        NamespaceDeclaration entry;
        BoundNamespace previous_namespace;
    };

    // Assigns the namespace to the prefix. Returns the previous namespace of the prefix.
    BoundNamespace Bind(std::string_view prefix, BoundNamespace name_space) {
        const BoundNamespace before = std::exchange(namespaces_[prefix], name_space);
        if (before) prefixes_.erase({*before, prefix.size(), prefix});
        if (name_space) prefixes_.insert({*name_space, prefix.size(), prefix});
        return before;
    }

    std::vector<Declaration> declared_;  // the innermost declaration is the last one
    std::map<std::string_view, BoundNamespace> namespaces_;
    // Each entry contains a namespace, the length of a prefix, and the prefix.
    std::set<std::tuple<std::string_view, size_t, std::string_view>> prefixes_;
};

class Writer {
public:
    Writer(std::ostream& out, const std::vector<NamespaceDeclaration>& declared) : out_(out) {
        for (const NamespaceDeclaration& entry : {NamespaceDeclaration{"", ""}, {"xml", NS_XML}, {"xmlns", NS_XMLNS}}) {
            declared_namespaces_.Declare(entry);
        }
        for (const NamespaceDeclaration& entry : declared) declared_namespaces_.Declare(entry);
    }

    void Write(const XmlElement& element) {
        const size_t outer = declared_namespaces_.size();
        const std::string name = WriteOpeningTag(element);
        if (element.FirstChild()) {
            out_ << '>';
            for (const XmlChild* child = element.FirstChild(); child; child = child->NextSibling()) {
                if (const XmlElement* inner = child->AsElement()) {
                    Write(*inner);
                } else {
                    WriteEscaped(*child->AsText(), false);
                }
            }
            out_ << "</" << name << '>';
        } else {
            out_ << "/>";
        }
        declared_namespaces_.RemoveAllAfter(outer);
    }

private:
    // Writes the opening tag without its closing bracket. Returns the name of the element as written, including the
    // prefix.
    std::string WriteOpeningTag(const XmlElement& element) {
        for (const XmlAttr& attribute : element.Attrs()) {
            if (attribute.name == QN_XMLNS) declared_namespaces_.Declare({"", attribute.value});
            if (attribute.name.Namespace() == NS_XMLNS) {
                declared_namespaces_.Declare({attribute.name.LocalPart(), attribute.value});
            }
        }
        const size_t before = declared_namespaces_.size();
        const std::string_view name_space = element.Name().Namespace();
        std::optional<std::string_view> prefix = declared_namespaces_.PrefixOf(name_space, true);
        if (!prefix && !element.HasAttr(QN_XMLNS)) {
            declared_namespaces_.Declare({"", name_space});
        } else if (!prefix && !name_space.empty()) {
            prefix = DeclareNewPrefix(name_space);
        }

        const std::string name = Prefixed(prefix.value_or(""), element.Name().LocalPart());
        out_ << '<' << name;
        if (declared_namespaces_.size() > before) WriteDeclaration(declared_namespaces_.newest());
        for (const XmlAttr& attribute : element.Attrs()) WriteAttribute(attribute);
        return name;
    }

    void WriteAttribute(const XmlAttr& attribute) {
        const std::string_view name_space = attribute.name.Namespace();
        std::optional<std::string_view> prefix =
            name_space.empty() ? "" : declared_namespaces_.PrefixOf(name_space, false);
        if (!prefix) {
            prefix = DeclareNewPrefix(name_space);
            WriteDeclaration(declared_namespaces_.newest());
        }
        WriteAttribute(Prefixed(*prefix, attribute.name.LocalPart()), attribute.value);
    }

    void WriteDeclaration(const NamespaceDeclaration& entry) {
        WriteAttribute(entry.prefix.empty() ? "xmlns" : Prefixed("xmlns", entry.prefix), entry.name_space);
    }

    void WriteAttribute(std::string_view name, std::string_view value) {
        out_ << ' ' << name << "=\"";
        WriteEscaped(value, true);
        out_ << '"';
    }

    static std::string Prefixed(std::string_view prefix, std::string_view local_part) {
        std::string name(prefix);
        if (!name.empty()) name += ':';
        return name += local_part;
    }

    void WriteEscaped(std::string_view text, bool in_attribute) {
        size_t written = 0;
        for (size_t i = 0; i < text.size();) {
            const size_t length = CharacterLength(text.substr(i));
            const std::string_view escape = EscapeSequenceFor(text[i], in_attribute);
            if (length > 0 && escape.empty()) {
                i += length;
                continue;
            }
            out_ << text.substr(written, i - written) << escape;
            written = ++i;
        }
        out_ << text.substr(written);
    }

    // Declares a new prefix for names that cannot use the default namespace, such as the names of attributes.
    std::string_view DeclareNewPrefix(std::string_view name_space) {
        std::string prefix = "ns" + std::to_string(declared_namespaces_.size());
        while (declared_namespaces_.NamespaceOf(prefix)) prefix += '_';
        new_prefixes_.push_back(std::move(prefix));
        declared_namespaces_.Declare({new_prefixes_.back(), name_space});
        return new_prefixes_.back();
    }

    std::ostream& out_;
    DeclaredNamespaces declared_namespaces_;
    std::deque<std::string> new_prefixes_;
};

}  // namespace

void XmlPrinter::PrintXml(std::ostream& out, const XmlElement& element,
                          const std::vector<NamespaceDeclaration>& declared_namespaces) {
    Writer(out, declared_namespaces).Write(element);
}

}  // namespace buzz
