#pragma once

#include <functional>
#include <string>

#include "widgets/kit.h"

class TitleBar;

namespace lobby {

// The bar at the top of the screen, on all pages of the lobby except the game selection. It shows a status text and the
// back button. During the bidding, it also shows a button that opens the party's information, unless the game is
// public.
class LobbyHeader {
public:
    LobbyHeader(engine::Node& layer, std::function<void()> onBack);
    ~LobbyHeader();

    // Creates the bar. It is hidden at first.
    void showHeaderElements();
    void show(const std::string& status);
    void hide();
    void setStatus(const std::string& status);
    // Slides the bar in or out. The back button is enabled only while the bar is shown.
    void slideHeaderIn(bool isShown);
    void resetProgressBar();

    void addPartyInfoButton();
    void hidePartyInfoBtn(bool remove);

private:
    engine::Node& layer_;
    std::function<void()> onBack_;
    engine::Ref<TitleBar> titleBar_;
    engine::Ref<engine::ProgressNode> progressBar_;
    engine::Ref<engine::MenuItem> backButton_;
    engine::Ref<engine::Menu> partyInfoMenu_;
};

}  // namespace lobby
