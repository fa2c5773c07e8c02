#pragma once

#include <vector>

#include "protocol/account/config_parts.h"
#include "widgets/kit.h"
#include "widgets/pictures/picture_loads.h"

namespace lobby {

// A wide button whose text, picture and deed the server's configuration gives: a promotion, a link that leads outside,
// or one of the game's action words. No page has a place for it at present.
class ConfigurableButton : public engine::MenuItem {
public:
    // For the first of them, added to the menu at its origin; null when there is none.
    static engine::Ref<ConfigurableButton> updateWithConfiguration(engine::Menu& menu,
                                                                   const std::vector<ConfigurableButtons>& buttons);

    explicit ConfigurableButton(const ConfigurableButtons& record);

private:
    void onConfigureableButtonPressed() const;

    ConfigurableButtons record_;
    PictureLoads loads_{"ParallaxScene::updateWithConfiguration"};
};

}  // namespace lobby
