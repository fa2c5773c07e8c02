#pragma once

#include <string>

#include "controller/base/current_screen.h"
#include "widgets/kit.h"
#include "widgets/panels/slide_panel.h"
#include "widgets/panels/title_bar.h"
#include "widgets/pictures/picture_downloads.h"

// The base of the alerts panel and of the achievements panel. It has a title bar, and below it an orange box with a
// list. The box ends above the lobby's road. While the panel is open, its button in the lobby looks pressed.
template <typename Interface>
class ListPanel : public SlidePanelOf<Interface>, public engine::ListSource {
protected:
    struct Style {
        const char* title;
        const char* crashLogMessage;  // sent to the crash reporter when a picture's download ends
        int menuTag;
        SlidePanel::CloseTrigger closeTrigger;
        float width;
        float listBackgroundMargin;
        float spaceBelowList;
    };

    explicit ListPanel(const Style& style)
        : SlidePanelOf<Interface>({.closeTrigger = style.closeTrigger}),
          pendingDownloads_(style.crashLogMessage),
          menuTag_(style.menuTag) {
        panelBackground_ = this->addBoxBelowTitle(style.width, palette::kOrangePanel, safeAreaTopInset());
        panelBackground_->setOpacity(230);

        constexpr float kGap = 7;
        const engine::Size size = panelBackground_->contentSize();
        const engine::Size view{size.width, size.height - kGap - style.spaceBelowList};
        const auto listBackground =
            makeNineSlice("invitebg9patch.png", {view.width - 2 * style.listBackgroundMargin, view.height});
        listBackground->setColor({84, 28, 8});
        put(*panelBackground_, listBackground, {size.width / 2, style.spaceBelowList + view.height / 2});
        listView_ = put(*panelBackground_, engine::create<engine::ListView>(this, view), {0, style.spaceBelowList});
        titleBar_ = put(*this, engine::create<TitleBar>(style.title), TitleBar::positionAtTopOfScreen());
    }

    void onShow(bool isReopened) override {
        if (!isReopened) return;
        listView_->reload();
        roles::CurrentScreen::UnselectMenuItems(menuTag_, true);
    }

    void onHide() override { roles::CurrentScreen::UnselectMenuItems(menuTag_, false); }

    engine::Ref<engine::NineSlice> panelBackground_;
    engine::Ref<engine::ListView> listView_;
    PictureDownloads pendingDownloads_;

private:
    engine::Ref<TitleBar> titleBar_;
    int menuTag_;

public:  // The rest of this class is unused so far, but kept for later features.
    void showCloseButton() {
        titleBar_->showCloseButton([this] { this->backButton(); });
    }
};
