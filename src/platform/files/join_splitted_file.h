#pragma once

#include <functional>
#include <optional>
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

private:
    // The names are those of files in the writable folder.
    static std::optional<std::string> readFile(const std::string& name);
    static bool writeFile(const std::string& name, const std::string& bytes);
};

}  // namespace quobi
