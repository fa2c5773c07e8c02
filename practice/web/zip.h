#pragma once

#include <map>
#include <string>

namespace practice {

// An archive of these files, by their names. They are stored as they are: pictures do not get smaller.
std::string zip(const std::map<std::string, std::string>& files);

}  // namespace practice
