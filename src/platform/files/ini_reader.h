#pragma once

#include <map>
#include <string>
#include <string_view>

namespace quobi {

// Reads ini files with "[section]" and "name=value" lines. The case of ASCII letters in the names of sections and
// values is ignored. There is no syntax for comments. After all files have been read, values can be requested on any
// thread.
class IniReader {
public:
    using Table = std::map<std::string, std::string>;

    // `fileName` is an absolute path, or the name of a file that is shipped with the program.
    explicit IniReader(std::string fileName = "") : fileName_(std::move(fileName)) {}

    // The following functions add the values of a file or text to this reader, and also return them. If a name occurs
    // twice, the reader keeps the last value, but the returned map contains the first. A file that cannot be read is
    // treated as empty.
    Table read_ini_file(std::string_view delimiter) { return get_data_map("", delimiter); }
    Table read_encrypted_file(std::string_view decryptionKey, std::string_view delimiter) {
        return get_data_map(decryptionKey, delimiter);
    }
    Table get_data_map(std::string_view decryptionKey, std::string_view delimiter);
    Table parseText(std::string_view text, std::string_view decryptionKey, std::string_view delimiter);

    std::string get_value(std::string_view section, std::string_view name, std::string_view fallback) const;

    static std::string make_key(std::string_view section, std::string_view name);
    static std::string trim(std::string_view text);
    static std::string setLineTerminatingCharacter(std::string text);

    // Decrypts the letters of the text with the Vigenère cipher. An empty key leaves the text unchanged.
    static std::string decrypyt_data(std::string_view text, std::string_view key);

private:
    std::string fileName_;
    Table values_;

public:  // The rest of this class is unused so far, but kept for later features.
    static std::string encrypt_data(std::string_view text, std::string_view key);
};

}  // namespace quobi
