/*
 * Puts up and takes down a text banner; one shared key lets removeWarning() find the banner that
 * showWarning() created.
 */
#include "play/notices.h"

#include "controller/game_controller.h"
#include "controller/overlays/banners.h"

namespace {

constexpr char kWarningKey[] = "warning";

}  // namespace

void showWarning(const std::string& text) {
    constexpr int kSeconds = 3;
    controller().banners().show({.text = text, .key = kWarningKey, .seconds = kSeconds});
}

void removeWarning() { controller().banners().remove(Banner::Kind::Text, kWarningKey); }
