#pragma once

#include <webkit2/webkit2.h>

#include <vector>

#include "engine/web/page_talk.h"

// A dialog that a page has opened with confirm() or alert(). GTK shows it inside the page's view, so it is part of the
// page's picture. But touches do not reach it automatically, so the page passes them to handleTouch.
namespace engine {

class PageDialog {
public:
    // Finds the dialog that is open in the view, if there is one.
    explicit PageDialog(WebKitWebView* view);
    // Sets the scale of all further dialogs. It should be the scale of the page.
    static void setScale(float scale);

    bool isOpen() const { return !buttons_.empty(); }
    // Returns true if the touch has closed the dialog.
    bool hear(const PageTouch& touch);
    void cancel();

private:
    WebKitWebView* view_;
    std::vector<GtkWidget*> buttons_;  // the first one cancels the dialog
};

}  // namespace engine
