/*
 * Turns property list XML into a tree of values and reads from that tree. parsePropertyList() has
 * Expat report each start tag, piece of text and end tag to a Builder, and takes the root from it
 * only if the whole parse succeeds. The Builder keeps unfinished containers on a stack, the
 * innermost last, and moves each one into its parent at its end tag. The accessors fall back to
 * empty values or 0, so a lookup can continue through a missing entry.
 */
#include "engine/pictures/property_list.h"

#include "engine/device/device_log.h"
#include "engine/device/files.h"

#include <expat.h>

#include <charconv>
#include <memory>
#include <optional>
#include <utility>

// Expat 2.9 deprecates functions whose successors are missing in older versions.
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"

namespace engine {
namespace {

// Limits the nesting, because destroying a very deep tree would overflow the stack. The game's own lists are far less
// deep.
constexpr std::size_t kMaxDepth = 64;

// Builds the tree from the events of the XML parser. Adds each container to its parent when the container is complete.
class Builder {
public:
    explicit Builder(XML_Parser parser) : parser_(parser) {}

    void start(std::string_view element) {
        // Drops the whitespace between tags, which would make addNumber() fail.
        text_.clear();
        if (element != "dict" && element != "array") return;
        openContainers_.push_back({element == "dict", {}, {}, std::nullopt});
        // Checks after pushing, because Expat may still report the end of an empty element after a
        // stop, and end() then needs a container to pop.
        if (openContainers_.size() > kMaxDepth) fail();
    }

    // Appends, because Expat may deliver the text of one element in several pieces.
    void text(std::string_view text) { text_ += text; }

    void end(std::string_view element) {
        if (element == "plist") return;
        if (element == "key") {
            if (openContainers_.empty()) return fail();
            openContainers_.back().key = std::move(text_);
        } else if (element == "dict" || element == "array") {
            // Takes the container off the stack first, so that add() finds its parent on top. The
            // stack cannot be empty here, because Expat rejects an end tag without its start tag.
            auto done = std::move(openContainers_.back());
            openContainers_.pop_back();
            add(done.dictionary ? PropertyValue(std::move(done.entries)) : PropertyValue(std::move(done.items)));
        } else if (element == "integer" || element == "real") {
            addNumber();
        } else {
            // Stores any other element as its text, so an empty one becomes an empty string.
            add(PropertyValue(std::exchange(text_, {})));
        }
    }

    PropertyValue takeRoot() { return std::move(root_); }

private:
    struct OpenContainer {
        bool dictionary;
        PropertyValue::Dictionary entries;
        PropertyValue::List items;
        std::optional<std::string> key;
    };

    // Accepts the text only if all of it is a number: 12.5 passes, but 12px or an empty element
    // stops the parser.
    void addNumber() {
        double number = 0;
        const char* end = text_.data() + text_.size();
        const auto [stop, error] = std::from_chars(text_.data(), end, number);
        if (error != std::errc() || stop != end) return fail();
        add(PropertyValue(number));
    }

    void add(PropertyValue value) {
        if (openContainers_.empty()) {
            root_ = std::move(value);
        } else if (!openContainers_.back().dictionary) {
            openContainers_.back().items.push_back(std::move(value));
        } else if (auto key = std::exchange(openContainers_.back().key, std::nullopt)) {
            // A repeated key keeps its last value. The exchange has cleared the pending key, so a
            // second value without its own key fails.
            openContainers_.back().entries.insert_or_assign(std::move(*key), std::move(value));
        } else {
            fail();
        }
    }

    void fail() { XML_StopParser(parser_, XML_FALSE); }

    XML_Parser parser_;
    std::vector<OpenContainer> openContainers_;
    std::string text_;
    PropertyValue root_;
};

Builder& builder(void* data) { return *static_cast<Builder*>(data); }

// May return `fallback` itself, so a caller that passes the reference on needs a static one.
template <typename Kind, typename Variant>
const Kind& valueOr(const Variant& value, const Kind& fallback) {
    const auto* kind = std::get_if<Kind>(&value);
    return kind ? *kind : fallback;
}

}  // namespace

const PropertyValue& PropertyValue::operator[](std::string_view key) const& {
    static const PropertyValue missing;
    const auto& entries = dictionary();
    const auto found = entries.find(key);
    return found == entries.end() ? missing : found->second;
}

const PropertyValue::Dictionary& PropertyValue::dictionary() const& {
    static const Dictionary empty;
    return valueOr(value_, empty);
}

const PropertyValue::List& PropertyValue::list() const& {
    static const List empty;
    return valueOr(value_, empty);
}

std::string PropertyValue::text() const { return valueOr(value_, std::string()); }
double PropertyValue::number() const { return valueOr(value_, 0.0); }

PropertyValue parsePropertyList(std::string_view xml) {
    const std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> parser(XML_ParserCreate(nullptr),
                                                                              XML_ParserFree);
    Builder tree(parser.get());
    XML_SetUserData(parser.get(), &tree);
    XML_SetElementHandler(
        parser.get(), [](void* data, const char* name, const char**) { builder(data).start(name); },
        [](void* data, const char* name) { builder(data).end(name); });
    XML_SetCharacterDataHandler(parser.get(), [](void* data, const char* text, int length) {
        builder(data).text({text, static_cast<std::size_t>(length)});
    });
    if (XML_Parse(parser.get(), xml.data(), static_cast<int>(xml.size()), XML_TRUE) == XML_STATUS_OK) {
        return tree.takeRoot();
    }
    writeDeviceLog(LogPriority::Warning, "files",
                   "property list broken in line " + std::to_string(XML_GetCurrentLineNumber(parser.get())));
    return {};
}

PropertyValue readPropertyList(std::string_view file) {
    const auto xml = readFile(file);
    // Skips the parser for empty contents, which it would log as broken.
    return xml.empty() ? PropertyValue() : parsePropertyList(xml);
}

}  // namespace engine
