#pragma once

#include <functional>
#include <string>

#include "engine/pictures/nine_slice.h"
#include "widgets/panels/title_bar.h"

// The bar at the top of the game. It shows the title, the number of the question, and in a party or a private game the
// information button. A toggle opens a panel with the back button and the sound switch.
class PlayHeader {
public:
    explicit PlayHeader(engine::Node& layer);

    std::function<void()> onBackTapped;
    std::function<void()> onSoundTapped;
    std::function<void()> onPartyInfoTapped;

    void setVisible(bool visible) { titleBar_->setVisible(visible); }
    void setTitle(const std::string& title);  // leaves room for the question counter if it is shown
    void showQuestionCounter(const std::string& text);
    void hideQuestionCounter() { questionCounterLabel_->setVisible(false); }
    // Shows whether the sound is muted.
    void updateSoundIcon();

private:
    void addPartyInfoButton();
    void addSettingsPanel();
    void showLagreSettings();
    void showMiniSettings() { settingsPanel_->setVisible(false); }

    engine::Ref<TitleBar> titleBar_;
    engine::Ref<QuobiLabel> questionCounterLabel_;
    engine::Ref<engine::NineSlice> settingsPanel_;
    engine::Ref<engine::MenuItem> soundButton_;
};
