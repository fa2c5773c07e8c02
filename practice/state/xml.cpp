/*
 * Builds markup as strings: attributes and content are collected separately, and markup() joins
 * them. Texts and attribute values are escaped when they are passed in, while add() and
 * addMarkup() append finished markup that must not be escaped again. A child is copied as text, so
 * later changes to it do not reach its parent.
 */
#include "practice/state/xml.h"

#include <algorithm>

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

std::string removeEmptyElements(std::string markup) {
    const std::string boundary = "></";  // between the two tags of an element without content
    for (auto found = markup.find(boundary); found != markup.npos;) {
        const auto begin = markup.rfind('<', found);
        const auto closing_tag = "</" + markup.substr(begin + 1, found - begin);
        // closing_tag repeats everything inside the opening tag, so an element with attributes
        // does not match and stays.
        const bool is_empty = markup.compare(found + 1, closing_tag.size(), closing_tag) == 0;
        // If an element b is the sole content of an element a, b is erased at index 3. The search
        // resumes at index 2, where the opening tag of a ends, and finds that a is empty too. The
        // maximum keeps 0 - 1 from wrapping around when the erased element was at the start.
        if (is_empty) markup.erase(begin, found + 1 + closing_tag.size() - begin);
        // The parent may have become empty, so the search continues at the end of its opening tag.
        found = markup.find(boundary, is_empty ? std::max<std::size_t>(begin, 1) - 1 : found + 1);
    }
    return markup;
}

Xml makeElement(std::string_view name, Xml::Children children) { return Xml(name, "").add(children); }

Xml makeQuery(std::string_view namespace_uri, Xml::Children children) {
    return makeElement("query", children).set("xmlns", namespace_uri);
}

}  // namespace practice
