#pragma once

#include <gtk/gtk.h>

#include <functional>
#include <span>
#include <vector>

#include "engine/web/page_talk.h"
#include "owned.h"

// Copies the picture of a page into the file that the game reads. The game acknowledges each update. Until then,
// further changes are collected, and are sent as the next update.
namespace engine {

class PagePicture {
public:
    // The view must outlive this object.
    PagePicture(GtkWidget* view, int file, std::function<void(const PictureNews&)> changed);
    ~PagePicture();

    // Returns false if there is not enough memory for the picture.
    bool resize(int width, int height);
    // Must be called when the game has read the last update.
    void taken();
    // Calls `callback` as soon as the current content of the view has been sent to the game.
    void whenShown(std::function<void()> then);

private:
    gboolean draw(cairo_t* window);
    void copy(PictureNews::Band band) const;
    void forgetFile();

    GtkWidget* view_;
    int file_;
    std::function<void(const PictureNews&)> changed_;
    Owned<cairo_surface_t, cairo_surface_destroy> surface_;
    Owned<cairo_region_t, cairo_region_destroy> waiting_{cairo_region_create()};
    std::span<std::uint32_t> pixels_;  // the content of the picture file
    bool isWithGame_ = false;
    std::vector<std::function<void()>> whenShown_;
};

}  // namespace engine
