#pragma once

#include <string>
#include <vector>

#include "controller/role.h"

// A famous person, as a question may show one.
struct LegendStruct {
    std::string pictureUrl;
    std::string details;
    std::string name;
    std::string status;  // "Not Found" while no legend is known at all
};

namespace roles {

// The two text files that come from the server into the writable folder: facts for the splash scene, and legends.
class ContentFiles : private Role {
public:
    explicit ContentFiles(const Basics& basics) : Role(basics) {}

    // Unless the file is there in that version. No other than keys::kFactsFile and kLegendsFile is fetched.
    void downloadFileFrom(const std::string& url, const std::string& fileName, const std::string& versionTag);

    // All empty for an unknown name. The first call reads the file and fetches the pictures.
    LegendStruct getLegendInfoFor(const std::string& name);

private:
    static bool checkIfMD5IsSame(const std::string& versionTag, const std::string& fileName);
    // The lines that are not empty.
    static std::vector<std::string> getDataFromFile(const std::string& fileName);
    void loadLegends();

    std::vector<LegendStruct> legends_;
};

}  // namespace roles
