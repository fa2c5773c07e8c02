#pragma once

#include <iosfwd>
#include <string_view>
#include <vector>

#include "talk/xml_element.h"

namespace buzz {

// Declares a prefix for a namespace. An empty prefix declares the default namespace.
struct NamespaceDeclaration {
    std::string_view prefix;
    std::string_view name_space;
};

// Writes XML elements as they are sent to the server, without additional white space. Adds the namespace declarations
// that are missing. Leaves out characters that XML does not allow. They can occur in names and chat messages of
// players, and a server closes the stream at the first such character.
class XmlPrinter {
public:
    static void PrintXml(std::ostream& out, const XmlElement& element,
                         const std::vector<NamespaceDeclaration>& declared_namespaces = {});
};

}  // namespace buzz
