#include "talk/xml_element.h"

#include <algorithm>
#include <sstream>

#include "talk/xml_printer.h"
#include "talk/xmpp_stanza_parser.h"

namespace buzz {
namespace {

const std::string kEmptyText;

class XmlText final : public XmlChild {
public:
    explicit XmlText(std::string_view text) : text(text) {}
    const std::string* AsText() const override { return &text; }

    std::string text;
};

const XmlElement* FirstElementFrom(const XmlChild* child) {
    while (child && !child->AsElement()) child = child->NextSibling();
    return child ? child->AsElement() : nullptr;
}

const XmlElement* FirstNamedFrom(const XmlElement* element, std::string_view name_space, std::string_view local_part) {
    while (element && (element->Name().LocalPart() != local_part || element->Name().Namespace() != name_space)) {
        element = element->NextSiblingElement();
    }
    return element;
}

}  // namespace

XmlElement::XmlElement(QName name, std::vector<XmlAttr> attributes)
    : name_(std::move(name)), attributes_(std::move(attributes)) {}

XmlElement::XmlElement(const XmlElement& other) : XmlChild(), name_(other.name_), attributes_(other.attributes_) {
    for (const XmlChild* child = other.FirstChild(); child; child = child->NextSibling()) {
        if (const XmlElement* element = child->AsElement()) {
            AddElement(std::make_unique<XmlElement>(*element));
        } else {
            AddText(*child->AsText());
        }
    }
}

XmlElement::~XmlElement() { RemoveChildren(); }

const std::string& XmlElement::Attr(const QName& name) const {
    const auto found = std::ranges::find(attributes_, name, &XmlAttr::name);
    return found == attributes_.end() ? kEmptyText : found->value;
}

bool XmlElement::HasAttr(const QName& name) const {
    return std::ranges::find(attributes_, name, &XmlAttr::name) != attributes_.end();
}

void XmlElement::SetAttr(const QName& name, std::string_view value) {
    const auto found = std::ranges::find(attributes_, name, &XmlAttr::name);
    if (found == attributes_.end()) {
        attributes_.push_back({name, std::string(value)});
    } else {
        found->value = value;
    }
}

void XmlElement::RemoveAttr(const QName& name) {
    std::erase_if(attributes_, [&](const XmlAttr& attribute) { return attribute.name == name; });
}

XmlElement& XmlElement::DeclareNamespace() {
    RemoveAttr(QN_XMLNS);
    attributes_.insert(attributes_.begin(), {QN_XMLNS, std::string(name_.Namespace())});
    return *this;
}

const XmlElement* XmlElement::FirstChildElement() const { return FirstElementFrom(FirstChild()); }

const XmlElement* XmlElement::NextSiblingElement() const { return FirstElementFrom(NextSibling()); }

const XmlElement* XmlElement::FirstNamed(const QName& name) const {
    return FirstNamedFrom(FirstChildElement(), name.Namespace(), name.LocalPart());
}

const XmlElement* XmlElement::FirstNamed(std::string_view local_part) const {
    return FirstNamedFrom(FirstChildElement(), name_.Namespace(), local_part);
}

const XmlElement* XmlElement::NextNamed(const QName& name) const {
    return FirstNamedFrom(NextSiblingElement(), name.Namespace(), name.LocalPart());
}

XmlElementRange XmlElement::ChildrenNamed(const QName& name) const { return XmlElementRange(FirstNamed(name)); }

XmlElementRange XmlElement::ChildrenNamed(std::string_view local_part) const {
    return XmlElementRange(FirstNamed(local_part));
}

const std::string& XmlElement::BodyText() const {
    const std::string* text = first_child_ && !first_child_->NextSibling() ? first_child_->AsText() : nullptr;
    return text ? *text : kEmptyText;
}

const std::string& XmlElement::TextNamed(const QName& name) const {
    const XmlElement* child = FirstNamed(name);
    return child ? child->BodyText() : kEmptyText;
}

const std::string& XmlElement::TextNamed(std::string_view local_part) const {
    const XmlElement* child = FirstNamed(local_part);
    return child ? child->BodyText() : kEmptyText;
}

XmlElement& XmlElement::AddElement(std::unique_ptr<XmlElement> child) {
    return static_cast<XmlElement&>(AppendChild(std::move(child)));
}

XmlElement& XmlElement::AddElement(const QName& name, std::string_view body_text) {
    XmlElement& child = AddElement(std::make_unique<XmlElement>(name));
    child.AddText(body_text);
    return child;
}

XmlElement& XmlElement::AddElement(std::string_view local_part, std::string_view body_text) {
    return AddElement(QName(name_.Namespace(), local_part), body_text);
}

void XmlElement::AddText(std::string_view text) {
    if (text.empty()) return;
    if (last_child_ && last_child_->AsText()) {
        static_cast<XmlText&>(*last_child_).text += text;
    } else {
        AppendChild(std::make_unique<XmlText>(text));
    }
}

std::string XmlElement::Str() const {
    std::ostringstream out;
    XmlPrinter::PrintXml(out, *this);
    return std::move(out).str();
}

std::unique_ptr<XmlElement> XmlElement::FromStr(std::string_view text, std::string_view default_namespace) {
    struct Reader : XmppStanzaParseHandler {
        void OnStreamStart(const XmlElement&) override {}
        void OnStanza(const XmlElement& stanza) override {
            ++stanzas;
            element = std::make_unique<XmlElement>(stanza);
        }
        void OnStreamEnd() override {}
        void OnXmlError() override {}

        int stanzas = 0;
        std::unique_ptr<XmlElement> element;
    } reader;

    XmlElement stream(QName(default_namespace, "stream"));
    stream.AddText(" ");
    std::string document = stream.DeclareNamespace().Str();
    document.insert(document.find("</"), text);

    XmppStanzaParser parser(reader);
    const bool well_formed = parser.Parse(document.data(), document.size(), true);
    return well_formed && reader.stanzas == 1 ? std::move(reader.element) : nullptr;
}

XmlChild& XmlElement::AppendChild(std::unique_ptr<XmlChild> child) {
    std::unique_ptr<XmlChild>& end = last_child_ ? last_child_->next_sibling_ : first_child_;
    end = std::move(child);
    last_child_ = end.get();
    return *last_child_;
}

void XmlElement::RemoveChildren() {
    // Delete the children one by one. If each child deleted the next one recursively, a long list would overflow the
    // stack.
    while (first_child_) first_child_ = std::move(first_child_->next_sibling_);
    last_child_ = nullptr;
}

void XmlElement::SetBodyText(std::string_view text) {
    // Copy the text first, since `text` may refer to one of the children.
    const std::string kept(text);
    RemoveChildren();
    AddText(kept);
}

}  // namespace buzz
