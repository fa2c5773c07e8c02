#pragma once

#include <gtk/gtk.h>

#include <functional>
#include <span>
#include <vector>

#include "engine/web/page_talk.h"
#include "owned.h"

// What a view draws, put into the file that the game reads. The game takes one change at a time: what is drawn until
// then waits, and comes in one piece.
namespace engine {

class PagePicture {
public:
    // The view outlives it.
    PagePicture(GtkWidget* view, int file, std::function<void(const PictureNews&)> changed);
    ~PagePicture();

    bool resize(int width, int height);  // false when there is no room for it
    // The game has taken the last change.
    void taken();
    // Calls back as soon as the game has what the view shows now.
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
    std::span<std::uint32_t> pixels_;  // of the file
    bool isWithGame_ = false;
    std::vector<std::function<void()>> whenShown_;
};

}  // namespace engine
