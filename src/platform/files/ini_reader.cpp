#include "platform/files/ini_reader.h"

#include <algorithm>
#include <vector>

#include "engine/device/files.h"
#include "platform/log.h"
#include "platform/text/lower_case.h"

namespace quobi {
namespace {

bool isLower(char c) { return c >= 'a' && c <= 'z'; }
bool isUpper(char c) { return c >= 'A' && c <= 'Z'; }

// Shifts each letter of the text by the next letter of the key. The direction is 1 to encrypt and -1 to decrypt. Other
// characters stay unchanged and do not use up a letter of the key.
std::string shiftLetters(std::string_view text, std::string_view key, int direction) {
    std::string shifted(text);
    std::vector<int> shifts;
    for (const char c : key) shifts.push_back(direction * ((isLower(c) ? c - 'a' : c - 'A') % 26) + 26);
    if (shifts.empty()) return shifted;
    std::size_t position = 0;
    for (char& c : shifted) {
        if (!isLower(c) && !isUpper(c)) continue;
        const char first = isLower(c) ? 'a' : 'A';
        c = static_cast<char>(first + (c - first + shifts[position]) % 26);
        position = (position + 1) % shifts.size();
    }
    return shifted;
}

}  // namespace

IniReader::Table IniReader::get_data_map(std::string_view decryptionKey, std::string_view delimiter) {
    return parseText(engine::readFile(fileName_), decryptionKey, delimiter);
}

IniReader::Table IniReader::parseText(std::string_view text, std::string_view decryptionKey,
                                      std::string_view delimiter) {
    Table pairs;
    std::string section;
    const std::string lines = setLineTerminatingCharacter(std::string(text));
    for (std::size_t start = 0, end; start < lines.size(); start = end + 1) {
        end = std::min(lines.find('\n', start), lines.size());
        const std::string_view line(lines.data() + start, end - start);
        if (line.empty()) continue;
        if (line.front() == '[') {
            section = decrypyt_data(line.substr(1, line.find(']') - 1), decryptionKey);
            continue;
        }
        const std::size_t delimiterPosition = line.find(delimiter);
        if (delimiterPosition == std::string_view::npos) {
            Log::getInstance()->writeLog(Log::Error, " Line not captured ", "%s", std::string(line).c_str());
            continue;
        }
        const std::string name = trim(decrypyt_data(line.substr(0, delimiterPosition), decryptionKey));
        const std::string value =
            trim(decrypyt_data(line.substr(std::min(delimiterPosition + 1, line.size())), decryptionKey));
        pairs.emplace(make_key(section, name), value);
        values_[make_key(section, name)] = value;
    }
    return pairs;
}

std::string IniReader::get_value(std::string_view section, std::string_view name, std::string_view fallback) const {
    const auto found = values_.find(make_key(section, name));
    return found == values_.end() ? std::string(fallback) : found->second;
}

std::string IniReader::make_key(std::string_view section, std::string_view name) {
    return toLowerCase(std::string(section).append("_").append(name));
}

std::string IniReader::trim(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    text = text.substr(0, text.find_last_not_of(' ') + 1);
    if (text.ends_with('\r')) text.remove_suffix(1);
    return std::string(text);
}

std::string IniReader::setLineTerminatingCharacter(std::string text) {
    std::replace(text.begin(), text.end(), '\r', '\n');
    return text;
}

std::string IniReader::decrypyt_data(std::string_view text, std::string_view key) {
    return shiftLetters(text, key, -1);
}
std::string IniReader::encrypt_data(std::string_view text, std::string_view key) { return shiftLetters(text, key, 1); }

}  // namespace quobi
