#include "practice/state/xml.h"

#include "practice/element.h"

namespace practice {

Xml::Xml(std::string_view name, std::string_view text) : name_(name), content_(escapeXml(text)) {}

Xml& Xml::set(std::string_view attribute, std::string_view value) {
    attributes_ += " " + std::string(attribute) + "='" + escapeXml(value) + "'";
    return *this;
}

Xml& Xml::add(Children children) {
    for (const auto& child : children) content_ += child.markup();
    return *this;
}

Xml& Xml::addMarkup(std::string_view markup) {
    content_ += markup;
    return *this;
}

std::string Xml::markup() const { return "<" + name_ + attributes_ + ">" + content_ + "</" + name_ + ">"; }

Xml makeElement(std::string_view name, Xml::Children children) { return Xml(name, "").add(children); }

Xml makeQuery(std::string_view namespace_uri, Xml::Children children) {
    return makeElement("query", children).set("xmlns", namespace_uri);
}

}  // namespace practice
