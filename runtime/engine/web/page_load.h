#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/object.h"
#include "engine/device/http.h"
#include "engine/pictures/picture_opener.h"
#include "engine/web/page.h"

// Fetches a page and then the files that it names, and lays it out. One of the handlers is called, in a later frame
// step, unless the load is dropped before: that breaks it off. Main thread only.
namespace engine {

class PageLoad : public Object {
public:
    enum class Failure { NoPage, TooLarge };
    struct Handlers {
        std::function<void(std::unique_ptr<Page> page)> loaded;
        std::function<void(const std::string& address)> moved;
        std::function<void(Failure failure)> failed;
    };

    // The view's size is in pixels of the page.
    PageLoad(const std::string& address, Size view, Handlers handlers);
    ~PageLoad() override;

private:
    void fetch(const std::string& address, std::function<void(const HttpResponse&)> then);
    void takePage(const std::string& address, const HttpResponse& response);
    void rehearse();
    void endRehearsal();
    void layOut();
    void openFile(const std::string& address, const std::string& content);
    void endFile();

    Size view_;
    Handlers handlers_;
    std::unique_ptr<Page> page_;
    std::unique_ptr<Rehearsal> rehearsal_;
    std::vector<HttpRequestId> requests_;
    std::size_t awaitedFiles_ = 0;
    PictureOpener opener_;
};

}  // namespace engine
