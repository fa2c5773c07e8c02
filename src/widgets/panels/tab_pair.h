#pragma once

#include <functional>
#include <string>

#include "engine/pictures/nine_slice.h"
#include "widgets/kit/quobi_label.h"

// Two tabs side by side. The left tab is selected at first. The anchor is the upper left corner.
//
//     tabs_ = create<TabPair>("FRIENDS", "GLOBAL", Size{box->width(), 90}, [this](TabPair::Tab tab) { list(tab); });
//     put(*box, tabs_, box->at(0, 1));
class TabPair : public engine::Node {
public:
    enum class Tab { Left, Right };

    // `size` is the size of both tabs together. If its height is 0, the tabs are 1.5 times as high as their picture.
    // `onTabSelected` is called after a tap has selected the other tab.
    TabPair(const std::string& leftCaption, const std::string& rightCaption, engine::Size size,
            std::function<void(Tab)> onTabSelected);

    // Selects a tab without calling `onTabSelected`.
    void selectTab(Tab tab);

private:
    struct TabView {
        engine::Ref<engine::NineSlice> picture;
        engine::Ref<QuobiLabel> caption;
    };
    TabView makeTabView(Tab tab, const std::string& caption);
    void updateTabView(const TabView& tabView, bool isSelected);

    std::function<void(Tab)> onTabSelected_;
    TabView leftTab_;
    TabView rightTab_;
    Tab selectedTab_ = Tab::Left;
};
