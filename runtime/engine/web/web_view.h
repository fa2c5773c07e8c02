#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/pictures/sprite.h"
#include "engine/scene/input.h"
#include "engine/text/label.h"
#include "engine/web/page_protocol.h"

// Shows a web page, which runs in a browser engine in another process. The player can scroll the page, tap it and type
// in it. Only http and https URLs can be loaded. The view is positioned by its center.
namespace engine {

class HostedPage;

class WebView : public Node, public TextInputTarget {
public:
    WebView();
    ~WebView() override;

    // Starts to load the page in a later frame step.
    void load(const std::string& url);
    // Plays a video. Call this only if the view has not loaded a page before. The video player's page reports its state
    // with commands (see page_protocol.h).
    void playVideo(const std::string& path, bool hasSound);
    bool canGoBack() const { return availableBackSteps_ > 0; }
    // Goes back one step. Each further call goes back another step, even if the previous page is still being loaded.
    void goBack();
    // Runs the script in the page that is shown. If a page of another site is loaded before the script runs, the script
    // is skipped.
    void evaluate(const std::string& script);

    // Defines the URL scheme of commands. When the page navigates to a URL with this scheme, nothing is loaded.
    // Instead, the handler receives the whole URL. A redirection to such a URL is not accepted as a command.
    void setCommandScheme(std::string scheme, std::function<void(const std::string& url)> handler);
    // The handler is called with each URL that is passed to load() or to which the page navigates, except for commands.
    // If it returns false, the URL is not loaded.
    void setNavigationFilter(std::function<bool(const std::string& url)> handler) {
        navigationFilter_ = std::move(handler);
    }
    // The handler is called when the browser engine has finished loading the page.
    void setPageLoadedHandler(std::function<void(const std::string& url)> handler) {
        pageLoadedHandler_ = std::move(handler);
    }
    void setLoadFailedHandler(std::function<void(const std::string& url)> handler) {
        loadFailedHandler_ = std::move(handler);
    }

    // For tests. Sets how long a page that shows nothing yet may receive no data before it counts as failed.
    void setMaxSecondsWithoutProgress(int seconds) { maxSecondsWithoutProgress_ = seconds; }

    // Returns the URL of the page that is shown, or "" if there is none, for example while an error message is shown.
    const std::string& url() const { return url_; }

    // Returns whether the last NavigationRequest may come from a frame of another site, or from the previous page.
    bool hasForeignFrames() const { return hasForeignFrames_; }

    // For tests. Runs the script, waits until the picture shows its effect, and returns its result as text. The game
    // draws no frames while it waits.
    std::string evaluateAndWait(const std::string& script);

    void setContentSize(Size size) override;
    void onLeaveStage() override;

private:
    void startNavigation(const std::string& url);
    bool allowsNavigation(const std::string& url, bool isRedirection);
    void loadInRenderer(const std::string& url);
    void handlePageEvents();
    void updateSizeAndPicture();
    void handleLoadFailure(const std::string& url, const char* message);

    void handleEvent(const NavigationRequest& request);
    void handleEvent(const PageShown& page);
    void handleEvent(const PageLoaded&);
    void handleEvent(const PageLoadFailed& failure);
    void handleEvent(const PageCrashed&);
    void handleEvent(const PictureUpdate& update);
    void handleEvent(const TextFieldFocusChanged& change);
    void handleEvent(const ScriptResult& reply);

    void addInputListeners();
    Vec2 toPicturePosition(Vec2 worldPoint) const;
    void updateTextInputTarget();
    void onTextTyped(std::string_view text) override;
    void onEditKeyPressed(EditKey key) override;
    void onTouchBegan(Vec2) override {}

    Ref<Node> background_;
    Ref<Sprite> picture_;
    Ref<Label> messageLabel_;
    std::unique_ptr<HostedPage> page_;
    std::string videoPath_;
    std::string url_;
    // The URL that the game has requested. Empty after its page has been shown or could not be loaded.
    std::string requestedUrl_;
    // The URL that was loaded again because its page had crashed.
    std::string reloadedUrl_;
    // How many steps the player can go back. While an error message for a link is shown, the first step leads to the
    // page that contains the link.
    int availableBackSteps_ = 0;
    bool hasTextFieldFocus_ = false;
    bool forwardsTouch_ = false;
    bool hasForeignFrames_ = false;
    std::optional<std::string> scriptResult_;

    int maxSecondsWithoutProgress_ = PageLoadRequest().maxSecondsWithoutProgress;
    std::string commandScheme_;
    std::function<void(const std::string&)> commandHandler_;
    std::function<bool(const std::string&)> navigationFilter_;
    std::function<void(const std::string&)> pageLoadedHandler_;
    std::function<void(const std::string&)> loadFailedHandler_;
};

}  // namespace engine
