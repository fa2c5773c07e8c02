#pragma once

#include <curl/curl.h>

#include <chrono>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/drawing/cairo_image.h"

namespace engine {

struct PageFile {
    bool isHere = false;
    std::string content;
    std::string movedTo;  // a redirection, which is not followed

    CairoSurface picture;  // null until it is asked for, and when it is none
    int width = 0;         // of the picture, in pixels of the page
    int height = 0;
};

// The page itself, its style sheets and its pictures, by their whole address. Who asks for one that is not here begins
// to get it. They are limited in number and size: what lies beyond is left out.
class PageFiles {
public:
    using Offline = std::optional<std::map<std::string, std::string>>;

    // Pictures are kept no wider than this.
    PageFiles(Offline offline, int mostPixelsAcross);
    ~PageFiles();

    PageFile& get(const std::string& address);
    const PageFile& getPicture(const std::string& address);
    // Until all that has been asked for is here or has failed. False when that was nothing.
    bool wait();

private:
    struct Transfer;
    using Clock = std::chrono::steady_clock;

    bool goOn();

    Offline offline_;
    int mostPixelsAcross_;
    Clock::time_point deadline_;
    std::map<std::string, PageFile> files_;
    std::size_t bytesLeft_ = 8 << 20;  // for all of them
    CURLM* multi_ = curl_multi_init();
    std::vector<std::unique_ptr<Transfer>> transfers_;
};

}  // namespace engine
