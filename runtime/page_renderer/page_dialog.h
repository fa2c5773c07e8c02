#pragma once

#include <webkit2/webkit2.h>

#include <vector>

#include "engine/web/page_talk.h"

// What a page asks or tells its player by confirm() and alert(). The toolkit shows it in the page's view, so it is
// drawn with the page, but no touches reach it by themselves.
namespace engine {

class PageDialog {
public:
    explicit PageDialog(WebKitWebView* view);  // the one that is open there, if there is one
    static void setScale(float scale);         // of the next ones, as for the page itself

    bool isOpen() const { return !buttons_.empty(); }
    bool hear(const PageTouch& touch);  // true when that has closed it
    void cancel();

private:
    WebKitWebView* view_;
    std::vector<GtkWidget*> buttons_;  // the first one cancels
};

}  // namespace engine
