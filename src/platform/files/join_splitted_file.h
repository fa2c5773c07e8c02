#pragma once

#include <functional>
#include <string>
#include <vector>

namespace quobi {

// Large files are served in parts. This joins downloaded parts into the file that the download cache would
// keep for the whole one's address. Reads and writes at once, on the main thread.
class JoinSplittedFile {
public:
    static JoinSplittedFile* getInstance();

    // The callback runs before this returns; the path is empty when a part is missing or the disk is full.
    void joinWebPages(const std::vector<std::string>& partUrls, const std::string& targetUrl,
                      const std::function<void(bool success, const std::string& path)>& callback);
};

}  // namespace quobi
