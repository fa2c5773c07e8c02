#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace quobi {

// Joins a large file that was downloaded in parts. The joined file gets the name that the download cache would use for
// the key `targetUrl`, which can also be an ID. Files are read and written directly on the main thread.
class JoinSplittedFile {
public:
    static JoinSplittedFile* getInstance();

    // Calls the callback before returning. The path is empty on failure.
    void joinWebPages(const std::vector<std::string>& partUrls, const std::string& targetUrl,
                      const std::function<void(bool success, const std::string& path)>& callback);

private:
    // `name` is the name of a file in the writable folder.
    static std::optional<std::string> readFile(const std::string& name);
    static bool writeFile(const std::string& name, const std::string& bytes);
};

}  // namespace quobi
