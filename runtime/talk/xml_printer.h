#pragma once

#include <iosfwd>
#include <string_view>
#include <vector>

#include "talk/xml_element.h"

namespace buzz {

// A namespace that is in force around an element; the empty prefix names the default one.
struct XmlPrefix {
    std::string_view prefix;
    std::string_view name_space;
};

// Writes elements as they go over the wire: no blanks or line breaks of its own, and a namespace declared
// only where it is not in force yet. Characters that XML cannot carry are left out, since names and chat
// come from players and a server ends the stream at the first such character.
class XmlPrinter {
public:
    static void PrintXml(std::ostream& out, const XmlElement& element, const std::vector<XmlPrefix>& declared = {});
};

}  // namespace buzz
