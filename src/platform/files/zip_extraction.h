#pragma once

#include <functional>
#include <string>

namespace quobi {

// Unpacks an archive into the writable folder: every file lies there under its base name, without the
// archive's folders. Call it on a thread of its own; the callback gets the outcome on the main thread,
// with the path of the archive's first entry. What was unpacked before a failure stays.
//
// An entry that would replace one of the app's own files there (records, databases, logs) is a failure; so is one
// that is neither stored nor deflated, or has not its declared size and sum, and an archive of more than 256 MB
// or with more entries than it says.
void extractZip(const std::string& zipPath, std::function<void(bool success, std::string rootPath)> callback);

}  // namespace quobi
