#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "talk/qname.h"

namespace buzz {

class XmlElement;
class XmlElementsNamed;

// One child of an element, either a text or an element; owned by that element.
class XmlChild {
public:
    virtual ~XmlChild() = default;
    virtual const XmlElement* AsElement() const { return nullptr; }
    virtual const std::string* AsText() const { return nullptr; }
    const XmlChild* NextChild() const { return next_.get(); }

private:
    friend class XmlElement;
    std::unique_ptr<XmlChild> next_;
};

struct XmlAttr {
    QName name;
    std::string value;
};

// An XML element with its attributes and children, which it owns. Stanzas are read and built with it;
// it belongs to one thread at a time. What is missing reads as null or "", so a reader need not ask first:
//
//     record.topic = query->TextNamed("topic");
//     for (const XmlElement& option : query->EachNamed("option")) ...
//
//     XmlElement& query = iq.AddElement(kBidQuery);
//     query.AddElement("amount", "50");
//
// Where a bare local name stands for a child, its namespace is that of this element.
class XmlElement final : public XmlChild {
public:
    explicit XmlElement(QName name, std::vector<XmlAttr> attributes = {});
    XmlElement(const XmlElement& other);  // with all its children
    XmlElement& operator=(const XmlElement&) = delete;
    ~XmlElement() override;

    const QName& Name() const { return name_; }
    const XmlElement* AsElement() const override { return this; }

    // Attributes, in the order in which they were first set.
    const std::vector<XmlAttr>& Attrs() const { return attributes_; }
    const std::string& Attr(const QName& name) const;
    bool HasAttr(const QName& name) const;
    void SetAttr(const QName& name, std::string_view value);
    void RemoveAttr(const QName& name);
    // Puts the element's namespace on it as its first attribute, for readers that want it repeated.
    XmlElement& DeclareNamespace();

    const XmlChild* FirstChild() const { return first_.get(); }
    const XmlElement* FirstElement() const;
    const XmlElement* NextElement() const;

    const XmlElement* FirstNamed(const QName& name) const;
    const XmlElement* FirstNamed(std::string_view local_part) const;
    const XmlElement* NextNamed(const QName& name) const;  // the next sibling of that name
    XmlElementsNamed EachNamed(const QName& name) const;
    XmlElementsNamed EachNamed(std::string_view local_part) const;

    // The text when it is the only child, else "".
    const std::string& BodyText() const;
    const std::string& TextNamed(const QName& name) const;  // the body text of the first child of that name
    const std::string& TextNamed(std::string_view local_part) const;

    // All give the added child, to be filled further. An empty text adds no text child.
    XmlElement& AddElement(std::unique_ptr<XmlElement> child);
    XmlElement& AddElement(const QName& name, std::string_view body_text = {});
    XmlElement& AddElement(std::string_view local_part, std::string_view body_text = {});
    void AddText(std::string_view text);      // joins a text that stands last
    void SetBodyText(std::string_view text);  // in place of all children

    // For tests and logs. Reading gives null unless the text is one well-formed element;
    // `default_namespace` is the one in force around it, as on a stream.
    std::string Str() const;
    static std::unique_ptr<XmlElement> FromStr(std::string_view text, std::string_view default_namespace = {});

private:
    XmlChild& Append(std::unique_ptr<XmlChild> child);
    void RemoveChildren();

    QName name_;
    std::vector<XmlAttr> attributes_;
    std::unique_ptr<XmlChild> first_;
    XmlChild* last_ = nullptr;
};

// The siblings of one name, for a range loop; valid as long as their parent.
class XmlElementsNamed {
public:
    class Iterator {
    public:
        explicit Iterator(const XmlElement* at) : at_(at) {}
        const XmlElement& operator*() const { return *at_; }
        Iterator& operator++() {
            at_ = at_->NextNamed(at_->Name());
            return *this;
        }
        bool operator==(const Iterator&) const = default;

    private:
        const XmlElement* at_;
    };

    explicit XmlElementsNamed(const XmlElement* first) : first_(first) {}
    Iterator begin() const { return Iterator(first_); }
    Iterator end() const { return Iterator(nullptr); }

private:
    const XmlElement* first_;
};

}  // namespace buzz
