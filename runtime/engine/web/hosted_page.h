#pragma once

#include <optional>
#include <string>

#include "engine/pictures/texture.h"
#include "engine/web/page_talk.h"

// The game's end of one web page, which lives in a program of its own. Pages are outside data, and answer some engines
// with a crash, or with work and memory without end: that ends the page there, while the game goes on. Main thread
// only.
namespace engine {

class HostedPage {
public:
    // The page can read this video, and no other file.
    explicit HostedPage(const std::string& video);
    ~HostedPage();
    HostedPage(const HostedPage&) = delete;
    HostedPage& operator=(const HostedPage&) = delete;

    const PageSize& view() const { return view_; }
    void setView(const PageSize& view, float density);
    Ref<Texture> picture() const { return picture_; }  // as large as the view; null until the page draws itself
    void say(const PageOrder& order);
    // None when there is no news yet, or will never be.
    std::optional<PageNews> hear();
    void take(const PictureNews& news);
    bool hasEnded() const { return hasEnded_; }
    void waitForNews() const;

private:
    int line_ = -1;
    int file_;
    PageSize view_;
    float density_ = 1;
    Ref<Texture> picture_;
    std::string bytes_;
    bool hasEnded_ = false;
};

}  // namespace engine
