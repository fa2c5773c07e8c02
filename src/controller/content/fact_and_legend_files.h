#pragma once

#include <string>
#include <vector>

#include "controller/role.h"

// A famous person whom a question may show.
struct LegendStruct {
    std::string pictureUrl;
    std::string details;
    std::string name;
    std::string status;  // "Not Found" if no legends have been downloaded
};

namespace roles {

// Downloads two text files from the server to the writable folder. One contains facts for the splash screen, the other
// contains legends, which are famous persons.
class FactAndLegendFiles : private Role {
public:
    explicit FactAndLegendFiles(const CommonRoles& commonRoles) : Role(commonRoles) {}

    // Downloads the file, unless this version has already been downloaded. Ignores all files except keys::kFactsFile
    // and keys::kLegendsFile.
    void downloadFileFrom(const std::string& url, const std::string& fileName, const std::string& versionTag);

    // Returns an empty record for an unknown name. Reads the file of legends when it is first needed, and then also
    // downloads their pictures.
    LegendStruct getLegendInfoFor(const std::string& name);

private:
    static bool checkIfMD5IsSame(const std::string& versionTag, const std::string& fileName);
    // Returns the lines of the file that are not empty.
    static std::vector<std::string> getDataFromFile(const std::string& fileName);
    void loadLegends();

    std::vector<LegendStruct> legends_;
};

}  // namespace roles
