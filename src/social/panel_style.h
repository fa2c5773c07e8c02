#pragma once

#include <string>

#include "widgets/kit.h"
#include "widgets/panels/slide_panel.h"
#include "widgets/panels/title_bar.h"

// The common style of the social panels: a yellow box below a title. The box does not cover the buttons at the bottom
// of the lobby.
namespace social_style {

inline constexpr float kBoxWidth = 560;
inline constexpr float kFooterHeight = 75;
inline constexpr engine::Color kYellow{255, 198, 0};
inline constexpr engine::Color kRowYellow{255, 199, 9};

inline constexpr SlidePanel::Options kSilentSlideOptions{
    .motion = SlidePanel::Motion::Slide, .playsShowSound = false, .playsHideSound = false};

// Adds the title above the box. The title moves together with the box.
engine::Ref<TitleBar> putTitleBar(engine::Node& box, const std::string& title);
// Adds a picture at the bottom of the box, below the list.
void putFooter(engine::Node& box, float height);
// Returns the size of a list that lies between the footer and the rounded top of the box.
engine::Size listSizeAboveFooter(const engine::Node& box);

// Adds a yellow background with a separator line at the bottom.
void putRowBackground(engine::Node& row);
// Creates a label with at most `maxCharacters` characters. Scales the label down if it is wider than `maxWidth`.
engine::Ref<QuobiLabel> makeNameLabel(const std::string& name, int maxCharacters, float maxWidth, const char* font,
                                      float fontSize, engine::Color color);

}  // namespace social_style
