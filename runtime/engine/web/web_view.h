#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/pictures/sprite.h"
#include "engine/scene/input.h"
#include "engine/text/label.h"
#include "engine/web/page_talk.h"

// Shows a web page, which runs in a browser engine in another process. The player can scroll the page, tap it and type
// in it. Only http and https URLs can be loaded. The view is positioned by its center.
namespace engine {

class HostedPage;

class WebView : public Node, public TextTaker {
public:
    WebView();
    ~WebView() override;

    // Loads the page in the next frame.
    void load(const std::string& address);
    // Plays a video. Call this only if the view has not loaded a page before. The video player's page reports its state
    // with commands (see page_protocol.h).
    void playVideo(const std::string& file);
    bool canGoBack() const { return steps_ > 0; }
    // Goes back one step. Each further call goes back another step, even if the previous page is still being loaded.
    void goBack();
    // Runs the script in the page that is shown. If a page of another site is loaded before the script runs, the script
    // is skipped.
    void evaluate(const std::string& script);

    // Defines the URL scheme of commands. When the page navigates to a URL with this scheme, nothing is loaded.
    // Instead, the handler receives the whole URL. A redirection to such a URL is not accepted as a command.
    void setScriptScheme(std::string scheme, std::function<void(const std::string& address)> handler);
    // The handler is called before any other URL is loaded, whether the game, the player or the page requests it. If it
    // returns false, the URL is not loaded.
    void setShouldStart(std::function<bool(const std::string& address)> handler) { shouldStart_ = std::move(handler); }
    // The handler is called when the page and all of its files have been loaded.
    void setFinished(std::function<void(const std::string& address)> handler) { finished_ = std::move(handler); }
    void setFailed(std::function<void(const std::string& address)> handler) { failed_ = std::move(handler); }

    // Returns the URL of the page that is shown, or "" while an error message is shown.
    const std::string& address() const { return address_; }

    // Returns whether the page contains a frame of another site, which may have sent the last command.
    bool hasGuests() const { return hasGuests_; }

    // For tests. Runs the script, waits until the picture shows its effect, and returns its result as text. The game
    // draws no frames while it waits.
    std::string ask(const std::string& script);

    void setContentSize(Size size) override;
    void leave() override;

private:
    void go(const std::string& address);
    bool mayGo(const std::string& address, bool isRedirection);
    void visit(const std::string& address);
    void hearPage();
    void follow();
    void fail(const std::string& address, const char* message);

    void hear(const PageQuestion& question);
    void hear(const PageShown& page);
    void hear(const PageLoaded&);
    void hear(const PageFailed& failure);
    void hear(const PageDied&);
    void hear(const PictureNews& news);
    void hear(const PageTyping& typing);
    void hear(const PageReply& reply);

    void hearTouches();
    Vec2 onPicture(Vec2 worldPoint) const;
    void takeText();
    void typed(std::string_view text) override;
    void pressed(EditKey key) override;
    void touchBeganAt(Vec2) override {}

    Ref<Node> paper_;
    Ref<Sprite> picture_;
    Ref<Label> message_;
    std::unique_ptr<HostedPage> page_;
    std::string video_;
    std::string address_;
    // The URL that the game has requested. Empty after its page has been shown.
    std::string asked_;
    // The URL that was loaded again because its page had crashed.
    std::string revived_;
    // How many steps the player can go back. While an error message for a link is shown, the first step leads to the
    // page that contains the link.
    int steps_ = 0;
    bool takesText_ = false;
    bool isTouched_ = false;
    bool hasGuests_ = false;
    std::optional<std::string> reply_;

    std::string scriptScheme_;
    std::function<void(const std::string&)> script_;
    std::function<bool(const std::string&)> shouldStart_;
    std::function<void(const std::string&)> finished_;
    std::function<void(const std::string&)> failed_;
};

}  // namespace engine
