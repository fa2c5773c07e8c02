/*
 * Builds a zip file on disk from names and contents held in memory, so that a test can make its
 * own input.
 */
#pragma once

#include <minizip/zip.h>

#include <string>
#include <vector>

struct ZipEntry {
    std::string name, content;
};

// Method 0 stores the entries without compression.
inline void writeZip(const std::string& path, const std::vector<ZipEntry>& entries, int method = 0) {
    const zipFile archive = zipOpen(path.c_str(), APPEND_STATUS_CREATE);
    for (const auto& [name, content] : entries) {
        // Method 0 goes with level 0, and other methods use 1, the fastest level.
        zipOpenNewFileInZip(archive, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, method,
                            method == 0 ? 0 : 1);
        zipWriteInFileInZip(archive, content.data(), content.size());
        zipCloseFileInZip(archive);
    }
    zipClose(archive, nullptr);
}
