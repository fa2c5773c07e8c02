/*
 * Builds XML text from the inside out: each element stores its attributes and content as finished
 * markup, which markup() wraps in tags.
 */
#include "practice/house/xml.h"

#include "practice/element.h"

namespace practice {

Xml::Xml(std::string_view name, std::string_view text) : name_(name), content_(escape(text)) {}

Xml& Xml::set(std::string_view attribute, std::string_view value) {
    attributes_ += " " + std::string(attribute) + "='" + escape(value) + "'";
    return *this;
}

Xml& Xml::add(Children children) {
    for (const auto& child : children) content_ += child.markup();
    return *this;
}

// Unlike the text of the constructor, this is not escaped, so the caller must pass well-formed
// markup. Otherwise the whole document breaks.
Xml& Xml::addMarkup(std::string_view markup) {
    content_ += markup;
    return *this;
}

std::string Xml::markup() const { return "<" + name_ + attributes_ + ">" + content_ + "</" + name_ + ">"; }

Xml group(std::string_view name, Xml::Children children) { return Xml(name, "").add(children); }

Xml query(std::string_view space, Xml::Children children) { return group("query", children).set("xmlns", space); }

}  // namespace practice
