#pragma once

#include <iosfwd>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/node.h"
#include "engine/scene/view.h"

// What a player sees of the running scene: labels and pictures that are visible, not transparent, and have their middle
// on the screen and inside their list. What only lies behind something else still counts.
namespace sight {

// From the front to the back.
std::vector<std::string> texts();
std::vector<std::string> pictures();  // names of frames and files

// The front one with just this text, else with this text in it; null when there is none.
engine::Node* findText(std::string_view text);
// From the front to the back.
std::vector<engine::Node*> findPictures(std::string_view name);
// A name that ends in ".png" is a picture's, any other a text.
engine::Node* find(std::string_view what);
// Also scrolls the lists for it, and leaves the one that has it where it is in view.
engine::Node* scrollTo(std::string_view what);

// The front node of this class that is shown.
engine::Node* findNode(bool (*isWanted)(engine::Node&));
template <typename T>
T* findNode() {
    return engine::as<T>(findNode([](engine::Node& node) { return engine::as<T>(&node) != nullptr; }));
}

// All that is alive in the running scene, hidden or not; the same before and after what leaves nothing behind.
struct Counts {
    int nodes = 0;
    int listeners = 0;
    int timers = 0;
    int actions = 0;
    friend bool operator==(const Counts&, const Counts&) = default;
};
std::ostream& operator<<(std::ostream& out, const Counts& counts);
Counts counts();

inline constexpr engine::Size kUsualScreen{640, 960};
inline constexpr engine::Size kTallScreen{720, 1560};
// The usual one, or the tall one when the environment has QUIZ_SCREEN=tall.
engine::Size chosenScreen();

// Draws nothing until a picture is asked for.
std::unique_ptr<engine::View> makeView(engine::Size pixels);
// Really draws, off screen, every so many frames; a long run with all of its frames would take hours.
std::unique_ptr<engine::View> makeSparingWindow(engine::Size pixels, unsigned drawsEvery);
// As NAME.png, or NAME-tall.png, if the environment names a folder in QUIZ_PICTURES.
void savePicture(const std::string& name);

}  // namespace sight
