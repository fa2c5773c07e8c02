/*
 * Keeps one global list of sprite sheets and finds frames in it by name. addSpriteSheet() reads
 * the property list, loads the texture that it names and creates a SheetFrame for each rectangle
 * that fits. The sheet joins the list only at the end, so a failed one is not remembered and can
 * be added again later.
 */
#include "engine/pictures/sheet_frame.h"

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "engine/device/device_log.h"
#include "engine/device/file_names.h"
#include "engine/device/missing_files.h"
#include "engine/pictures/property_list.h"
#include "engine/pictures/texture_cache.h"

namespace engine {
namespace {

struct Sheet {
    std::string file;
    std::map<std::string, Ref<SheetFrame>, std::less<>> frames;
};

// The sprite sheets in the order in which they were added.
std::vector<Sheet>& sheets() {
    // Never deleted, so no static destructor releases the textures at exit.
    static auto* sheets = new std::vector<Sheet>;
    return *sheets;
}

std::vector<Sheet>::iterator findSheet(std::string_view file) {
    return std::find_if(sheets().begin(), sheets().end(), [&](const Sheet& sheet) { return sheet.file == file; });
}

Rect readRect(const PropertyValue& frame) {
    const auto number = [&](std::string_view key) { return static_cast<float>(frame[key].number()); };
    return {number("x"), number("y"), number("width"), number("height")};
}

}  // namespace

void addSpriteSheet(std::string_view file) {
    if (findSheet(file) != sheets().end()) return;
    const PropertyValue list = readPropertyList(file);
    // A missing or invalid list reads as an empty dictionary, so this check covers those cases
    // too.
    if (list["frames"].dictionary().empty()) return reportMissingFile(file);
    const auto texture = loadTexture(siblingPath(file, list["texture"].text()));
    if (!texture) return reportMissingFile(file);

    Sheet sheet{std::string(file), {}};
    for (const auto& [name, frame] : list["frames"].dictionary()) {
        const Rect part = readRect(frame);
        // With x 100 and width 30, the texture must be at least 130 points wide. A frame without a
        // width or height reads 0 there and is skipped, while the other frames are kept.
        const bool isInside = part.x >= 0 && part.y >= 0 && part.width > 0 && part.height > 0 &&
                              part.right() <= texture->size().width && part.top() <= texture->size().height;
        if (isInside) {
            sheet.frames[name] = create<SheetFrame>(texture, part, name);
        } else {
            writeDeviceLog(LogPriority::Error, "engine", name + " lies outside the picture of " + sheet.file);
        }
    }
    sheets().push_back(std::move(sheet));
}

void removeSpriteSheet(std::string_view file) {
    // If a later sheet has a frame of the same name, findSheetFrame() returns that one from now
    // on.
    if (const auto sheet = findSheet(file); sheet != sheets().end()) sheets().erase(sheet);
}

Ref<SheetFrame> findSheetFrame(std::string_view name) {
    for (const Sheet& sheet : sheets()) {
        if (const auto found = sheet.frames.find(name); found != sheet.frames.end()) return found->second;
    }
    return nullptr;
}

}  // namespace engine
