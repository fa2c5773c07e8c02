#pragma once

#include <functional>
#include <string>

#include "engine/pictures/nine_slice.h"
#include "widgets/kit/quobi_label.h"

// Two tabs side by side, the left one selected at first. Placed by its upper left corner:
//
//     tabs_ = create<TabPair>("FRIENDS", "GLOBAL", Size{box->width(), 90}, [this](TabPair::Tab tab) { list(tab); });
//     put(*box, tabs_, box->at(0, 1));
class TabPair : public engine::Node {
public:
    enum class Tab { Left, Right };

    // `size` is that of both; a height of 0 is one and a half times the picture's. `whenSwitched` is called after a
    // tap has selected the other tab.
    TabPair(const std::string& leftCaption, const std::string& rightCaption, engine::Size size,
            std::function<void(Tab)> whenSwitched);

    // Tells nobody.
    void select(Tab tab);

private:
    struct Half {
        engine::Ref<engine::NineSlice> picture;
        engine::Ref<QuobiLabel> caption;
    };
    Half makeHalf(Tab tab, const std::string& caption);
    void dress(const Half& half, bool active);

    std::function<void(Tab)> whenSwitched_;
    Half left_;
    Half right_;
    Tab selected_ = Tab::Left;
};
