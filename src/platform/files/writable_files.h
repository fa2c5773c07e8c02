#pragma once

#include <string>
#include <string_view>

// Care for the writable folder, where what servers send lies beside the game's own records. From any thread.
namespace quobi {

// A file that is written under another name and takes its place only when it is whole. Until then the old one
// stays; a draft that is never put in place is removed with this object.
class FileDraft {
public:
    explicit FileDraft(std::string path) : path_(std::move(path)) {}
    ~FileDraft();
    FileDraft(const FileDraft&) = delete;
    FileDraft& operator=(const FileDraft&) = delete;

    const std::string& path() const { return path_; }  // where to write
    [[nodiscard]] bool putInPlaceOf(const std::string& target);

private:
    std::string path_;
};

// Writes the file beside its old self, which it then replaces. On failure the old one stays.
[[nodiscard]] bool replaceFile(const std::string& path, std::string_view bytes);

// What is older than a month: day logs, and players' pictures that a run without a proper end has left.
void removeOldFiles();

// Whether a name in the writable folder belongs to the game's records, databases or logs, their journals and drafts
// too.
bool isRecordFile(std::string_view name);
// Whether it belongs to those or to a cached body: nothing from outside may be written under such a name.
bool isOwnFile(std::string_view name);

}  // namespace quobi
