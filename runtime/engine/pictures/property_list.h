#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// Reads property lists (XML) as a tree of values. A value that is missing or has another type is read as empty or 0, so
// that a path into the tree needs no checks:
//   const auto sheet = engine::readPropertyList("cards.plist");
//   const double width = sheet["frames"]["ace.png"]["width"].number();
namespace engine {

class PropertyValue {
public:
    using List = std::vector<PropertyValue>;
    using Dictionary = std::map<std::string, PropertyValue, std::less<>>;

    PropertyValue() = default;
    explicit PropertyValue(Dictionary value) : value_(std::move(value)) {}
    explicit PropertyValue(List value) : value_(std::move(value)) {}
    explicit PropertyValue(std::string value) : value_(std::move(value)) {}
    explicit PropertyValue(double value) : value_(value) {}

    const PropertyValue& operator[](std::string_view key) const&;
    const Dictionary& dictionary() const&;
    const List& list() const&;

    // These overloads for temporary objects return copies, because references would become invalid with the tree.
    PropertyValue operator[](std::string_view key) && { return std::as_const(*this)[key]; }
    Dictionary dictionary() && { return std::as_const(*this).dictionary(); }
    List list() && { return std::as_const(*this).list(); }

    std::string text() const;
    double number() const;

private:
    std::variant<Dictionary, List, std::string, double> value_;
};

// Both functions return an empty dictionary if the property list is missing or invalid.
PropertyValue readPropertyList(std::string_view file);
PropertyValue parsePropertyList(std::string_view xml);

}  // namespace engine
