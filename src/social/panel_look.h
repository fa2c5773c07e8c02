#pragma once

#include <string>

#include "widgets/kit.h"
#include "widgets/panels/slide_panel.h"
#include "widgets/panels/title_bar.h"

// What the social panels have in common to the eye: a yellow box under a title, which ends above the lobby's road.
namespace social_look {

inline constexpr float kBoxWidth = 560;
inline constexpr float kFootHeight = 75;
inline constexpr engine::Color kYellow{255, 198, 0};
inline constexpr engine::Color kRowYellow{255, 199, 9};

inline constexpr SlidePanel::Manner kSlidesSilently{
    .motion = SlidePanel::Motion::Slide, .soundsOnShow = false, .soundsOnHide = false};

// Above the box, and moving with it.
engine::Ref<TitleBar> putTitle(engine::Node& box, const std::string& title);
// Closes the box below its list.
void putFoot(engine::Node& box, float height);
// For a list that has the box to itself, from its foot up.
engine::Size listSizeIn(const engine::Node& box);

// A yellow ground with a line below it.
void putRowGround(engine::Node& row);
// Shortened to so many characters, and scaled down where those are still wider than there is room.
engine::Ref<QuobiLabel> makeName(const std::string& name, int characters, float width, const char* font, float size,
                                 engine::Color color);

}  // namespace social_look
