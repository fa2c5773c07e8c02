#pragma once

#include <vector>

#include "protocol/account/config_parts.h"
#include "widgets/kit.h"
#include "widgets/pictures/picture_downloads.h"

namespace lobby {

// A wide button whose text, picture and action come from the server's configuration. It opens a promotion or an
// external link, or runs a server action (see server_actions.h). No page uses this button.
class ConfigurableButton : public engine::MenuItem {
public:
    // Creates the button for the first entry and adds it to the menu. Returns null if there is no entry.
    static engine::Ref<ConfigurableButton> updateWithConfiguration(engine::Menu& menu,
                                                                   const std::vector<ConfigurableButtons>& buttons);

    explicit ConfigurableButton(const ConfigurableButtons& record);

private:
    void onConfigureableButtonPressed() const;

    ConfigurableButtons record_;
    PictureDownloads downloads_{"ParallaxScene::updateWithConfiguration"};
};

}  // namespace lobby
