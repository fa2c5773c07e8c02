/*
 * Creates a button from a configuration record and carries out the record's action on a tap. The
 * button starts with a default background and the record's text, and takes on the downloaded
 * picture when it arrives. The record is stored in the button, because the tap handler reads it
 * later.
 */
#include "lobby/spare/configurable_button.h"

#include "controller/overlays/dialogs.h"
#include "lobby/lobby_kit.h"
#include "platform/web/external_urls.h"
#include "widgets/actions/server_actions.h"

using namespace engine;

namespace lobby {

Ref<ConfigurableButton> ConfigurableButton::updateWithConfiguration(Menu& menu,
                                                                    const std::vector<ConfigurableButtons>& buttons) {
    return buttons.empty() ? nullptr : put(menu, create<ConfigurableButton>(buttons.front()));
}

ConfigurableButton::ConfigurableButton(const ConfigurableButtons& record)
    : MenuItem(makeNineSlice("yq_ui_main_freeenergybtn.png", {0.55f * visibleSize().width, 0}),
               [this] { onConfigureableButtonPressed(); }),
      record_(record) {
    setName(record_.call_to);
    const auto label = putInCenter(*this, makeLabel(record_.text, fonts::kMedium, 35), 2);
    shrinkToWidth(*label, 0.9f * width());
    downloads_.load(record_.image, [this, label](Ref<Texture> picture) {
        setNormalPicture(Sprite::fromTexture(std::move(picture)));
        // The new picture can change the size of the button, so the label is centred again.
        label->setPosition(at(0.5f, 0.5f));
    });
}

void ConfigurableButton::onConfigureableButtonPressed() const {
    // A promotion takes priority over the type. Without one, an external record with an empty
    // `call_to` does nothing.
    if (!gameHelper().checkIfStringEmptyOrWithOnlyWhiteSpace(record_.promotion)) {
        controller().dialogs().showPromotionDialog(record_.promotion, record_.call_to);
    } else if (record_.type == "external" && !record_.call_to.empty()) {
        quobi::openExternally(record_.call_to);
    } else if (record_.type == "internal") {
        runServerAction(record_.call_to,
                        {.screenName = kHomeScreen, .leaderboardLoginScreenName = "leaderboard layer"});
    }
}

}  // namespace lobby
