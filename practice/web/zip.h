#pragma once

#include <map>
#include <string>

namespace practice {

// Returns an archive of the files. `files` contains the content of each file by its name. The archive is not
// compressed, because pictures would not become smaller.
std::string makeZipArchive(const std::map<std::string, std::string>& files);

}  // namespace practice
