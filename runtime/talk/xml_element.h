#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "talk/qname.h"

namespace buzz {

class XmlElement;
class XmlElementRange;

// A child of an XML element: a text or another element. Its parent owns it.
class XmlChild {
public:
    virtual ~XmlChild() = default;
    virtual const XmlElement* AsElement() const { return nullptr; }
    virtual const std::string* AsText() const { return nullptr; }
    const XmlChild* NextSibling() const { return next_sibling_.get(); }

private:
    friend class XmlElement;
    std::unique_ptr<XmlChild> next_sibling_;
};

struct XmlAttr {
    QName name;
    std::string value;
};

// An XML element. It owns its attributes and children. Stanzas are read and built with this class. Only one thread at a
// time may use an element. For a missing attribute or text, the functions return "", so that callers need no checks:
//
//     record.topic = query->TextNamed("topic");
//     for (const XmlElement& option : query->ChildrenNamed("option")) ...
//
//     XmlElement& query = iq.AddElement(kBidQuery);
//     query.AddElement("amount", "50");
//
// Functions that take only a local name look for, or create, a child in the namespace of this element.
class XmlElement final : public XmlChild {
public:
    explicit XmlElement(QName name, std::vector<XmlAttr> attributes = {});
    XmlElement(const XmlElement& other);  // Also copies all children.
    XmlElement& operator=(const XmlElement&) = delete;
    ~XmlElement() override;

    const QName& Name() const { return name_; }
    const XmlElement* AsElement() const override { return this; }

    // Returns the attributes in the order in which they are written.
    const std::vector<XmlAttr>& Attrs() const { return attributes_; }
    const std::string& Attr(const QName& name) const;
    bool HasAttr(const QName& name) const;
    void SetAttr(const QName& name, std::string_view value);
    void RemoveAttr(const QName& name);
    // Adds an `xmlns` attribute with the element's namespace, as the first attribute. Some receivers require this
    // declaration on the element itself.
    XmlElement& DeclareNamespace();

    const XmlChild* FirstChild() const { return first_child_.get(); }
    const XmlElement* FirstChildElement() const;
    const XmlElement* NextSiblingElement() const;

    const XmlElement* FirstNamed(const QName& name) const;
    const XmlElement* FirstNamed(std::string_view local_part) const;
    // Returns the next sibling with this name.
    const XmlElement* NextNamed(const QName& name) const;
    XmlElementRange ChildrenNamed(const QName& name) const;
    XmlElementRange ChildrenNamed(std::string_view local_part) const;

    // Returns the text if it is the only child, and "" otherwise.
    const std::string& BodyText() const;
    // Returns the body text of the first child with this name.
    const std::string& TextNamed(const QName& name) const;
    const std::string& TextNamed(std::string_view local_part) const;

    // Adds a child element and returns it, so that the caller can add more to it.
    XmlElement& AddElement(std::unique_ptr<XmlElement> child);
    XmlElement& AddElement(const QName& name, std::string_view body_text = {});
    XmlElement& AddElement(std::string_view local_part, std::string_view body_text = {});
    // Adds a text after the last child. If the last child is a text, it is extended instead.
    void AddText(std::string_view text);

    // For tests. FromStr returns null unless the text is well-formed and contains exactly one outermost element.
    // `default_namespace` applies unless the text declares another default namespace.
    std::string Str() const;
    static std::unique_ptr<XmlElement> FromStr(std::string_view text, std::string_view default_namespace = {});

private:
    XmlChild& AppendChild(std::unique_ptr<XmlChild> child);
    void RemoveChildren();

    QName name_;
    std::vector<XmlAttr> attributes_;
    std::unique_ptr<XmlChild> first_child_;
    XmlChild* last_child_ = nullptr;

public:  // The rest of this class is unused so far, but kept for later features.
    // Replaces all children with this text.
    void SetBodyText(std::string_view text);
};

// The siblings with the same name, for use in a range-based for loop. Valid as long as these siblings exist.
class XmlElementRange {
public:
    class Iterator {
    public:
        explicit Iterator(const XmlElement* element) : element_(element) {}
        const XmlElement& operator*() const { return *element_; }
        Iterator& operator++() {
            element_ = element_->NextNamed(element_->Name());
            return *this;
        }
        bool operator==(const Iterator&) const = default;

    private:
        const XmlElement* element_;
    };

    explicit XmlElementRange(const XmlElement* first) : first_(first) {}
    Iterator begin() const { return Iterator(first_); }
    Iterator end() const { return Iterator(nullptr); }

private:
    const XmlElement* first_;
};

}  // namespace buzz
