#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/text/label.h"

// A web page with its text, style and pictures, to scroll and to tap links in. It loads http and https only and runs
// no scripts: those that it is given are noted. Placed by its middle. A page is laid out for the size that the view has
// when it is loaded.
namespace engine {

class PageArea;
class RenderedPage;

class WebView : public Node {
public:
    WebView();
    ~WebView() override;

    // Takes effect in the next frame step. A tapped link and a redirection go the same way.
    void load(const std::string& address);
    bool canGoBack() const { return !earlier_.empty(); }
    // One step more at each call, whether or not the last page came.
    void goBack();
    // Noted with the page it went to; nothing when no page is loaded.
    void evaluate(const std::string& script);

    // Addresses of this scheme are no pages; their handler gets the whole address, unless a redirection names it.
    void setScriptScheme(std::string scheme, std::function<void(const std::string& address)> handler);
    // Asked for every other address; false = nothing more happens.
    void setShouldStart(std::function<bool(const std::string& address)> handler) { shouldStart_ = std::move(handler); }
    void setFinished(std::function<void(const std::string& address)> handler) { finished_ = std::move(handler); }
    void setFailed(std::function<void(const std::string& address)> handler) { failed_ = std::move(handler); }

    // Of the page that is shown; none under a message.
    const std::string& address() const { return address_; }

    // For tests.
    struct Script {
        std::string address;
        std::string text;
    };
    const std::vector<Script>& scripts() const { return scripts_; }
    void failNextLoad() { failsNext_ = true; }
    bool isDrawn() const;  // all that is in view
    // Scrolls to the first link with this text and gives its place in the world; none when the page has no such link.
    std::optional<Vec2> scrollToLink(std::string_view text);

    void setContentSize(Size size) override;
    void leave() override;

private:
    struct Visit {
        std::string address;
        bool isBack = false;
        int redirections = 0;
    };
    void begin(Visit visit);
    void go(const Visit& visit);
    void awaitPage();
    void fail(const Visit& visit, const char* message);

    Ref<Node> paper_;
    Ref<PageArea> area_;
    Ref<Label> message_;
    std::unique_ptr<RenderedPage> coming_;
    Visit visit_;  // of that one
    std::string address_;
    std::vector<std::string> earlier_;  // the addresses to go back to
    std::vector<Script> scripts_;
    std::string scriptScheme_;
    std::function<void(const std::string&)> script_;
    std::function<bool(const std::string&)> shouldStart_;
    std::function<void(const std::string&)> finished_;
    std::function<void(const std::string&)> failed_;
    bool failsNext_ = false;
};

// While one lives, web views fetch nothing: an address gives what is written here for it, or else an empty page. Frames
// wait for what they have asked of a page, so it is there in the next one. For tests; one at a time.
class OfflinePages {
public:
    OfflinePages();
    ~OfflinePages();
    OfflinePages(const OfflinePages&) = delete;
    OfflinePages& operator=(const OfflinePages&) = delete;

    std::map<std::string, std::string> files;  // by address: pages, style sheets, pictures
};

}  // namespace engine
