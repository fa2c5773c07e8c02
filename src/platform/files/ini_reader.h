#pragma once

#include <map>
#include <string>
#include <string_view>

namespace quobi {

// Reads "[section]" and "name=value" lines into a table that knows no difference between upper and lower
// case. Fill it first, then any thread may ask. There is no comment syntax.
class IniReader {
public:
    using Table = std::map<std::string, std::string>;

    // A bare name means a file shipped with the program, a full path itself.
    explicit IniReader(std::string fileName = "") : fileName_(std::move(fileName)) {}

    // Each read adds to the table and hands its own pairs back. Of two equal names the table keeps the last value, and
    // the pairs handed back have the first. A file that cannot be read gives nothing.
    Table read_ini_file(std::string_view delimiter) { return get_data_map("", delimiter); }
    Table read_encrypted_file(std::string_view key, std::string_view delimiter) { return get_data_map(key, delimiter); }
    Table get_data_map(std::string_view key, std::string_view delimiter);
    Table readText(std::string_view text, std::string_view key, std::string_view delimiter);

    std::string get_value(std::string_view section, std::string_view name, std::string_view fallback) const;

    static std::string make_key(std::string_view section, std::string_view name);
    static std::string trim(std::string_view text);
    static std::string setLineTerminatingCharacter(std::string text);

    // The Vigenère cipher over the 26 Latin letters; an empty key leaves the text as it is.
    static std::string decrypyt_data(std::string_view text, std::string_view key);

private:
    std::string fileName_;
    Table table_;

public:  // Spare: nothing calls these.
    static std::string encrypt_data(std::string_view text, std::string_view key);
};

}  // namespace quobi
