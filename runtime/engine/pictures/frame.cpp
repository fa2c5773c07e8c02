/*
 * Keeps the loaded sprite sheets in one list and finds frames in it by name. addSheet() reads a
 * property list, loads its texture and makes one frame per valid entry. frame() searches the
 * sheets from the oldest to the newest, so their order decides between equal names.
 */
#include "engine/pictures/frame.h"

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "engine/device/device_log.h"
#include "engine/device/file_names.h"
#include "engine/device/missing_files.h"
#include "engine/pictures/property_list.h"
#include "engine/pictures/textures.h"

namespace engine {
namespace {

struct Sheet {
    std::string file;
    std::map<std::string, Ref<Frame>, std::less<>> frames;
};

// The sprite sheets in the order in which they were added.
std::vector<Sheet>& sheets() {
    static auto* sheets = new std::vector<Sheet>;
    return *sheets;
}

// Compares the name exactly as it was given to addSheet().
std::vector<Sheet>::iterator find(std::string_view file) {
    return std::find_if(sheets().begin(), sheets().end(), [&](const Sheet& sheet) { return sheet.file == file; });
}

Rect partOf(const PropertyValue& frame) {
    const auto number = [&](std::string_view key) { return static_cast<float>(frame[key].number()); };
    return {number("x"), number("y"), number("width"), number("height")};
}

}  // namespace

void addSheet(std::string_view file) {
    if (find(file) != sheets().end()) return;
    const PropertyValue list = readPropertyList(file);
    // A sheet that is reported as missing is not stored, so the next call for it tries again.
    if (list["frames"].dictionary().empty()) return noteMissingFile(file);
    const auto texture = textureOf(fileBeside(file, list["texture"].text()));
    if (!texture) return noteMissingFile(file);

    Sheet sheet{std::string(file), {}};
    for (const auto& [name, frame] : list["frames"].dictionary()) {
        const Rect part = partOf(frame);
        // In a texture 256 wide, a frame with x 250 and width 10 would end at 260 and is left out;
        // the other frames still load.
        const bool isInside = part.x >= 0 && part.y >= 0 && part.width > 0 && part.height > 0 &&
                              part.right() <= texture->size().width && part.top() <= texture->size().height;
        if (isInside) {
            sheet.frames[name] = create<Frame>(texture, part, name);
        } else {
            writeDeviceLog(LogPriority::Error, "engine", name + " lies outside the picture of " + sheet.file);
        }
    }
    sheets().push_back(std::move(sheet));
}

void removeSheet(std::string_view file) {
    // A frame of the same name in a later sheet is found from now on.
    if (const auto sheet = find(file); sheet != sheets().end()) sheets().erase(sheet);
}

Ref<Frame> frame(std::string_view name) {
    for (const Sheet& sheet : sheets()) {
        if (const auto found = sheet.frames.find(name); found != sheet.frames.end()) return found->second;
    }
    return nullptr;
}

}  // namespace engine
