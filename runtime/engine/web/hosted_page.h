#pragma once

#include <optional>
#include <string>

#include "engine/pictures/texture.h"
#include "engine/web/page_talk.h"

// Connects the game to one web page, which runs in another process. Some web pages crash the browser engine, or make it
// use too much time and memory. Then only the page ends, and the game continues. Main thread only.
namespace engine {

class HostedPage {
public:
    // The page can read this video, but no other file.
    explicit HostedPage(const std::string& video);
    ~HostedPage();
    HostedPage(const HostedPage&) = delete;
    HostedPage& operator=(const HostedPage&) = delete;

    const PageSize& view() const { return view_; }
    void setView(const PageSize& view, float density);
    // Returns a picture of the page in its current size, or null if the page has not drawn itself yet.
    Ref<Texture> picture() const { return picture_; }
    void say(const PageOrder& order);
    // Returns nullopt if there is no event yet, or if the connection to the page has failed.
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
