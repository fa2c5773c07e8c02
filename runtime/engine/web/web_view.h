#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/pictures/sprite.h"
#include "engine/scene/input.h"
#include "engine/text/label.h"
#include "engine/web/page_talk.h"

// A live web page, hosted by a browser engine in a program of its own: it runs scripts, and is scrolled, tapped and
// typed into. It loads http and https only. Placed by its middle.
namespace engine {

class HostedPage;

class WebView : public Node, public TextTaker {
public:
    WebView();
    ~WebView() override;

    // Takes effect in the next frame step.
    void load(const std::string& address);
    // The player's page with this video, in a view that has had no other page. It tells by commands (page_talk.h) what
    // becomes of it.
    void playVideo(const std::string& file);
    bool canGoBack() const { return steps_ > 0; }
    // Each call leads one step further, even while the last page is still on its way.
    void goBack();
    // In the page that is shown, and in none that has taken its place meanwhile.
    void evaluate(const std::string& script);

    // Addresses of this scheme are no pages; their handler gets the whole address, unless a redirection names it.
    void setScriptScheme(std::string scheme, std::function<void(const std::string& address)> handler);
    // Asked for every other address to which the game, the player or the page wants to go; false = nothing happens.
    void setShouldStart(std::function<bool(const std::string& address)> handler) { shouldStart_ = std::move(handler); }
    // The page is here with all its files.
    void setFinished(std::function<void(const std::string& address)> handler) { finished_ = std::move(handler); }
    void setFailed(std::function<void(const std::string& address)> handler) { failed_ = std::move(handler); }

    // Of the page that is shown; none under a message.
    const std::string& address() const { return address_; }

    // There is a frame of another site in the page, which may have given the last command.
    bool hasGuests() const { return hasGuests_; }

    // For tests: what the script returns, as text, once the picture shows what it did. Frames stand still meanwhile.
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
    std::string asked_;    // where the game has sent the page, until it is there
    std::string revived_;  // what has been loaded once more, since the page had died of it
    int steps_ = 0;        // that the player can go back; from a failed link's message, one leads to its page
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
