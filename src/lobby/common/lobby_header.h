#pragma once

#include <functional>
#include <string>

#include "widgets/kit.h"

class TitleBar;

namespace lobby {

// The bar above the pages of a table. It shows the current status and the back button, and in a party the information
// button.
class LobbyHeader {
public:
    LobbyHeader(engine::Node& layer, std::function<void()> onBack);
    ~LobbyHeader();

    // Creates the bar. It is hidden at first.
    void showHeaderElements();
    void show(const std::string& status);
    void hide();
    void setStatus(const std::string& status);
    // The back button is enabled only while the bar is on the screen.
    void slideHeaderIn(bool in);
    void resetProgress();

    void addPartyInfoButton();
    void hidePartyInfoBtn(bool remove);

private:
    engine::Node& layer_;
    std::function<void()> onBack_;
    engine::Ref<TitleBar> bar_;
    engine::Ref<engine::ProgressNode> progress_;
    engine::Ref<engine::MenuItem> backButton_;
    engine::Ref<engine::Menu> partyInfoMenu_;
};

}  // namespace lobby
