#include "dialogs/spare/unbound_actions.h"

#include "widgets/spare/texture_blur.h"
#include "widgets/web/web_view_layer.h"

namespace dialogs {

void afterCaptured(const engine::Texture& screen) {
    constexpr int kBlurRadius = 15;
    TextureBlur::create(screen, kBlurRadius, "blurbg.png", nullptr);
}

void showWebView(const std::string& url) { openWebView(orDefaultWebAddress(url), "ALERTS"); }

}  // namespace dialogs
