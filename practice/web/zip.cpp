/*
 * Packs files uncompressed into one ZIP archive in memory: first all entries, then the directory
 * that points back to them, then the end record with counts and sizes. The map supplies the names
 * in sorted order, so equal files give equal bytes.
 */
#include "practice/web/zip.h"

#include <zlib.h>

#include <cstdint>

namespace practice {
namespace {

constexpr int version = 10;
// Day 1 is in the lowest five bits and month 1 in the next four. The year counts from 1980, so it
// is 0.
constexpr int first_of_january_1980 = 0x21;

// Returns the bytes of a number, the lowest one first.
std::string bytes(int count, std::uint64_t number) {
    std::string text;
    for (; count > 0; --count, number >>= 8) text += static_cast<char>(number & 0xff);
    return text;
}

// Returns the fields that a file's header and its directory entry have in common.
std::string describeFile(const std::string& name, const std::string& content) {
    const auto checksum = crc32_z(0, reinterpret_cast<const Bytef*>(content.data()), content.size());
    const auto flags_method_and_time = bytes(6, 0);
    const auto no_extra_field = bytes(2, 0);
    return bytes(2, version) + flags_method_and_time + bytes(2, first_of_january_1980) + bytes(4, checksum) +
           bytes(4, content.size()) + bytes(4, content.size()) + bytes(2, name.size()) + no_extra_field;
}

}  // namespace

std::string makeZipArchive(const std::map<std::string, std::string>& files) {
    const auto comment_disk_and_attributes = bytes(10, 0);
    std::string entries;
    std::string directory;
    for (const auto& [name, content] : files) {
        const auto description = describeFile(name, content);
        directory += "PK\1\2" + bytes(2, version) + description + comment_disk_and_attributes;
        // Must run before the entry is appended, because the size so far is the offset at which
        // the entry will begin: 0 for the first file.
        directory += bytes(4, entries.size()) + name;
        entries += "PK\3\4" + description + name + content;
    }
    const auto disks = bytes(4, 0);
    const auto no_comment = bytes(2, 0);
    return entries + directory + "PK\5\6" + disks + bytes(2, files.size()) + bytes(2, files.size()) +
           bytes(4, directory.size()) + bytes(4, entries.size()) + no_comment;
}

}  // namespace practice
