#pragma once

#include <string>

#include "widgets/kit.h"
#include "widgets/panels/slide_panel.h"
#include "widgets/panels/title_bar.h"

// The common style of the social panels: a yellow box below a title. The box does not cover the buttons at the bottom
// of the lobby.
namespace social_look {

inline constexpr float kBoxWidth = 560;
inline constexpr float kFootHeight = 75;
inline constexpr engine::Color kYellow{255, 198, 0};
inline constexpr engine::Color kRowYellow{255, 199, 9};

inline constexpr SlidePanel::Manner kSlidesSilently{
    .motion = SlidePanel::Motion::Slide, .soundsOnShow = false, .soundsOnHide = false};

// Adds the title above the box. The title moves together with the box.
engine::Ref<TitleBar> putTitle(engine::Node& box, const std::string& title);
// Adds a picture at the bottom of the box, below the list.
void putFoot(engine::Node& box, float height);
// Returns the size of a list that fills the box above the footer.
engine::Size listSizeIn(const engine::Node& box);

// Adds a yellow background with a separator line at the bottom.
void putRowGround(engine::Node& row);
// Creates a label with at most `maxCharacters` characters. Scales the label down if it is wider than `maxWidth`.
engine::Ref<QuobiLabel> makeName(const std::string& name, int characters, float width, const char* font, float size,
                                 engine::Color color);

}  // namespace social_look
