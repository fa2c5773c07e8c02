#pragma once

#include <string>

#include "controller/base/current_screen.h"
#include "widgets/kit.h"
#include "widgets/panels/slide_panel.h"
#include "widgets/panels/title_bar.h"
#include "widgets/pictures/picture_loads.h"

// What the inbox and the achievements share: a title bar, and under it an orange box with a list that ends over the
// lobby's road. The lobby's button for it looks pressed while it is open.
template <typename Interface>
class ListPanel : public SlidePanelOf<Interface>, public engine::ListSource {
protected:
    struct Look {
        const char* title;
        const char* breadcrumb;  // of the rows' pictures
        int menuTag;
        SlidePanel::Closing closing;
        float width;
        float rim;       // at either side of the dark ground of the list
        float footroom;  // free under the list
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

public:  // Spare: nothing calls these.
    void showCloseButton() {
        titleBar_->showCloseButton([this] { this->backButton(); });
    }
};
