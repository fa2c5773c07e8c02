#pragma once

#include <iosfwd>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/node.h"
#include "engine/scene/view.h"

// Finds what a player sees of the running scene: labels and pictures that are visible, not transparent, and have their
// center on the screen and inside their list. Nodes that are covered by other nodes are found, too.
namespace on_screen {

// Return all visible texts and pictures, the frontmost first.
std::vector<std::string> texts();
std::vector<std::string> pictures();  // names of sprite frames and files

// Returns the frontmost label with exactly this text. Without such a label, returns the frontmost one that contains the
// text, or null.
engine::Node* findText(std::string_view text);
// Returns all visible pictures with this name, the frontmost first.
std::vector<engine::Node*> findPictures(std::string_view name);
// Finds a picture if the target ends in ".png", and a text otherwise.
engine::Node* find(std::string_view target);
// Works like find(), but also scrolls through the lists. A list that contains the target stays scrolled to it.
engine::Node* scrollTo(std::string_view target);

// Return the frontmost drawn node that is wanted, or that has this class. Return null if there is none.
engine::Node* findNode(bool (*isWanted)(engine::Node&));
template <typename T>
T* findNode() {
    return engine::as<T>(findNode([](engine::Node& node) { return engine::as<T>(&node) != nullptr; }));
}

// The number of objects in the running scene, including those of hidden nodes. An action has left nothing behind if the
// counts before and after it are equal.
struct ObjectCounts {
    int nodes = 0;
    int listeners = 0;
    int timers = 0;
    int actions = 0;
    friend bool operator==(const ObjectCounts&, const ObjectCounts&) = default;
};
std::ostream& operator<<(std::ostream& out, const ObjectCounts& counts);
ObjectCounts countObjects();

inline constexpr engine::Size kDefaultScreenSize{640, 960};
inline constexpr engine::Size kTallScreenSize{720, 1560};
// Returns the tall size if the environment variable QUIZ_SCREEN is "tall", and the default size otherwise.
engine::Size screenSizeFromEnvironment();

// Creates a view that draws nothing until a picture is saved.
std::unique_ptr<engine::View> makeOnDemandView(engine::Size pixels);
// Creates a hidden window that draws only one of this many frames. A long run would take hours if it drew all frames.
std::unique_ptr<engine::View> makeFrameSkippingWindow(engine::Size pixels, unsigned drawInterval);
// Saves the screen as NAME.png, or NAME-tall.png on a tall phone. The environment variable QUIZ_PICTURES names the
// folder. Without it, nothing is saved.
void savePicture(const std::string& name);

}  // namespace on_screen
