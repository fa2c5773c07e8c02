#pragma once

#include <deque>
#include <optional>
#include <string>

#include "engine/pictures/texture.h"
#include "engine/web/page_protocol.h"

// Connects the game to one web page, which runs in another process. Some web pages crash the browser engine, or make it
// use too much time and memory. Then the page ends, but the game continues. Main thread only.
namespace engine {

class HostedPage {
public:
    // The page can read the video at this path. An empty path means that there is no video.
    explicit HostedPage(const std::string& videoPath);
    ~HostedPage();
    HostedPage(const HostedPage&) = delete;
    HostedPage& operator=(const HostedPage&) = delete;

    const PageSize& size() const { return size_; }
    void setSize(const PageSize& size, float pixelsPerPoint);
    // Returns a picture of the page in its current size, or null if the page has not drawn itself in this size yet.
    Ref<Texture> picture() const { return picture_; }
    void sendCommand(const PageCommand& command);
    // Returns nullopt if there is no event yet, or if the connection to the page has failed.
    std::optional<PageEvent> receiveEvent();
    void applyPictureUpdate(const PictureUpdate& update);
    bool hasConnectionFailed() const { return hasConnectionFailed_; }
    void waitForEvent() const;

private:
    void sendUnsentCommands();

    int connectionDescriptor_ = -1;
    int pictureDescriptor_;
    PageSize size_;
    float pixelsPerPoint_ = 1;
    Ref<Texture> picture_;
    std::deque<std::string> unsentCommands_;
    std::string receiveBuffer_;
    bool hasConnectionFailed_ = false;
};

}  // namespace engine
