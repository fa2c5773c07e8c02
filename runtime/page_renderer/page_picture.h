#pragma once

#include <gtk/gtk.h>

#include <functional>
#include <span>
#include <vector>

#include "engine/web/page_protocol.h"
#include "owned.h"

// Copies the picture of a page into the file that the game reads. The game acknowledges each update. Until then,
// further changes are collected, and are sent as the next update.
namespace engine {

class PagePicture {
public:
    // The view must outlive this object.
    PagePicture(GtkWidget* view, int fileDescriptor, std::function<void(const PictureUpdate&)> onUpdate);
    ~PagePicture();

    // Returns false if there is not enough memory for the picture.
    bool resize(int width, int height);
    // Must be called when the game has read the last update.
    void onUpdateAcknowledged();
    // Calls `callback` as soon as the current content of the view has been sent to the game.
    void callWhenPictureSent(std::function<void()> callback);

private:
    gboolean onDraw(cairo_t* windowContext);
    void copyRowsToFile(PictureUpdate::RowRange rows) const;
    void unmapFile();

    GtkWidget* view_;
    int fileDescriptor_;
    std::function<void(const PictureUpdate&)> onUpdate_;
    Owned<cairo_surface_t, cairo_surface_destroy> surface_;
    Owned<cairo_region_t, cairo_region_destroy> changedRegion_{cairo_region_create()};
    std::span<std::uint32_t> mappedPixels_;  // the content of the picture file
    bool isAwaitingAcknowledgement_ = false;
    std::vector<std::function<void()>> sentCallbacks_;
};

}  // namespace engine
