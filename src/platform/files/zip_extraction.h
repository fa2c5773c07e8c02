#pragma once

#include <functional>
#include <string>

namespace quobi {

// Unpacks a zip archive into the writable folder. All files are saved directly in this folder, without the folders of
// the archive. Call this function on a worker thread. The callback runs on the main thread and receives the path of the
// archive's first entry. If this entry is a folder, the path is that of the writable folder. If unpacking fails, the
// files that have already been unpacked remain.
//
// Unpacking fails if an entry
// - has the name of a database, log or cache file of the game,
// - uses an unsupported compression method,
// - has another size or checksum than the archive declares.
// It also fails if the archive contains more than 256 MB, too many entries, or more entries than it declares.
void extractZip(const std::string& zipPath, std::function<void(bool success, std::string rootPath)> callback);

}  // namespace quobi
