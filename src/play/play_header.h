#pragma once

#include <functional>
#include <string>

#include "engine/pictures/nine_slice.h"
#include "widgets/panels/title_bar.h"

// The strip along the top of the game: the title, the number of the question, a party's information button, and a
// toggle that lets down a panel with the way out and the sound switch.
class PlayHeader {
public:
    explicit PlayHeader(engine::Node& layer);

    std::function<void()> backTapped;
    std::function<void()> soundTapped;
    std::function<void()> partyInfoTapped;

    void setVisible(bool visible) { strip_->setVisible(visible); }
    void setTitle(const std::string& title);  // beside the counter, if that is shown
    void showCounter(const std::string& text);
    void hideCounter() { counter_->setVisible(false); }
    // By the volumes as they are now.
    void refreshSoundPicture();

private:
    void addPartyInfoButton();
    void addSettingsPanel();
    void showLagreSettings();
    void showMiniSettings() { settingsPanel_->setVisible(false); }

    engine::Ref<TitleBar> strip_;
    engine::Ref<QuobiLabel> counter_;
    engine::Ref<engine::NineSlice> settingsPanel_;
    engine::Ref<engine::MenuItem> soundMenuItem_;
};
