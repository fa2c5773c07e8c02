#pragma once

#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>

namespace practice {

// Builds the markup of an XML element. Texts are escaped. Boolean values become "true" and "false". Example:
//
//     makeQuery("yarvel:iq:updateseat", {{"leave", id}, makeElement("owner", {{"level", 3}})})
class Xml {
public:
    using Children = std::initializer_list<Xml>;

    Xml(std::string_view name, std::string_view text);
    template <std::integral Number>
    Xml(std::string_view name, Number number) : Xml(name, toText(number)) {}

    Xml& set(std::string_view attribute, std::string_view value);
    Xml& add(Children children);
    Xml& addMarkup(std::string_view markup);
    std::string markup() const;

private:
    static std::string toText(bool flag) { return flag ? "true" : "false"; }
    static std::string toText(std::integral auto number) { return std::to_string(number); }

    std::string name_, attributes_, content_;
};

// Removes all elements that have neither content nor attributes, such as "<name></name>". A marker like "<end/>", which
// has a meaning without content, stays.
std::string removeEmptyElements(std::string markup);

Xml makeElement(std::string_view name, Xml::Children children = {});
Xml makeQuery(std::string_view namespace_uri, Xml::Children children = {});

}  // namespace practice
