/*
 * Answers whether the energy store is open, and opens Tapjoy's offer wall.
 */
#include "controller/spare/store_extras.h"

#include "controller/role_includes.h"
#include "sdk/tapjoy_handler.h"

namespace roles {

bool isEnergyPurchaseLayerVisible(const Panels& panels) { return panels.isPanelOpen(PanelKind::EnergyStore); }

void getChipsForFreeWatchVideoPressed() {
    try {
        // A TapjoyException is only logged, so the caller does not learn of the failure.
        quobi::TapjoyHandler::getInstance()->showOfferWall();
    } catch (const quobi::TapjoyException& noOfferWall) {
        quobi::logLine("TAPJOY", noOfferWall.what());
    }
}

}  // namespace roles
