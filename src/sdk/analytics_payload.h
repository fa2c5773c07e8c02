#pragma once

#include <rapidjson/document.h>

#include <string>

#include "java/java_values.h"

// One member for the root object of a document that goes to the analytics service. Events consist of texts only.
// Not to be mixed up with quobi::JsonParam, which numbers its types otherwise.
struct JsonParam {
    enum Type { Object = 3, Array, Text, Integer };

    rapidjson::Document* document = nullptr;
    std::string name{};
    std::string value{};
    engine::TextList values{};  // of an array
    Type type = Text;
    std::string objectName = "ObjectDefaultName";  // of an object, which holds `name` and `value`
};
