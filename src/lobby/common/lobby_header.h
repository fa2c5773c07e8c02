#pragma once

#include <functional>
#include <string>

#include "widgets/kit.h"

class TitleBar;

namespace lobby {

// The bar over the pages of a table: what is going on, the way back, and at a party its information button.
class LobbyHeader {
public:
    LobbyHeader(engine::Node& layer, std::function<void()> onBack);
    ~LobbyHeader();

    // Builds it, hidden.
    void showHeaderElements();
    void show(const std::string& status);
    void hide();
    void setStatus(const std::string& status);
    // The back button works only while the bar is in.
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
