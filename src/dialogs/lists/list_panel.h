#pragma once

#include <string>

#include "controller/base/current_screen.h"
#include "widgets/kit.h"
#include "widgets/panels/slide_panel.h"
#include "widgets/panels/title_bar.h"
#include "widgets/pictures/picture_loads.h"

// The base of the alerts panel and of the achievements panel. It has a title bar, and below it an orange box with a
// list. The box ends above the lobby's road. While the panel is open, its button in the lobby looks pressed.
template <typename Interface>
class ListPanel : public SlidePanelOf<Interface>, public engine::ListSource {
protected:
    struct Look {
        const char* title;
        const char* breadcrumb;  // sent to the crash reporter before a row's picture is decoded
        int menuTag;
        SlidePanel::Closing closing;
        float width;
        float rim;
        float footroom;
    };

    explicit ListPanel(const Look& look)
        : SlidePanelOf<Interface>({.closing = look.closing}),
          pendingDownloads_(look.breadcrumb),
          menuTag_(look.menuTag) {
        panel_ = this->putBoxUnderTitle(look.width, palette::kOrangePanel, safeAreaTop());
        panel_->setOpacity(230);

        constexpr float kGap = 7;
        const engine::Size size = panel_->contentSize();
        const engine::Size view{size.width, size.height - kGap - look.footroom};
        const auto well = makeNineSlice("invitebg9patch.png", {view.width - 2 * look.rim, view.height});
        well->setColor({84, 28, 8});
        put(*panel_, well, {size.width / 2, look.footroom + view.height / 2});
        tableView_ = put(*panel_, engine::create<engine::ListView>(this, view), {0, look.footroom});
        titleBar_ = put(*this, engine::create<TitleBar>(look.title), TitleBar::topOfScreen());
    }

    void showing(bool again) override {
        if (!again) return;
        tableView_->reload();
        roles::CurrentScreen::UnselectMenuItems(menuTag_, true);
    }

    void hiding() override { roles::CurrentScreen::UnselectMenuItems(menuTag_, false); }

    engine::Ref<engine::NineSlice> panel_;
    engine::Ref<engine::ListView> tableView_;
    PictureLoads pendingDownloads_;

private:
    engine::Ref<TitleBar> titleBar_;
    int menuTag_;

public:  // The rest of this class is unused so far, but kept for later features.
    void showCloseButton() {
        titleBar_->showCloseButton([this] { this->backButton(); });
    }
};
