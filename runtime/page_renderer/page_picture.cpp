/*
 * Draws a GTK view into a cairo surface and copies the changed rows into a memory-mapped file that
 * the receiver of the updates can read. onDraw collects the changed areas, and once a picture is
 * due, it draws them, copies them and reports them through onUpdate_. It then sends nothing more
 * until onUpdateAcknowledged, while further changes gather in changedRegion_. Nothing is drawn
 * before resize() has succeeded.
 */
#include "page_picture.h"

#include <fcntl.h>
#include <sys/mman.h>

#include <algorithm>
#include <utility>

#include "signal.h"

namespace engine {
namespace {

// Returns the rows of the region as two ranges, which are separated by the largest gap.
std::array<PictureUpdate::RowRange, 2> splitIntoRowRanges(const cairo_region_t* region) {
    cairo_rectangle_int_t all;
    cairo_region_get_extents(region, &all);
    // Starts with an empty gap at the lower edge. If the region has no gap, the first range holds
    // all rows and the second has a height of 0. Parts at rows 0 to 9 and 100 to 119 give the
    // ranges {0, 10} and {100, 20}.
    int gapFrom = all.y + all.height;
    int gapTo = gapFrom;
    // The lower edge of the rectangles so far. The rectangles are sorted from top to bottom.
    int bottom = all.y;
    for (int i = 0; i < cairo_region_num_rectangles(region); ++i) {
        cairo_rectangle_int_t part;
        cairo_region_get_rectangle(region, i, &part);
        if (part.y - bottom > gapTo - gapFrom) {
            gapFrom = bottom;
            gapTo = part.y;
        }
        bottom = std::max(bottom, part.y + part.height);
    }
    return {{{all.y, gapFrom - all.y}, {gapTo, all.y + all.height - gapTo}}};
}

}  // namespace

PagePicture::PagePicture(GtkWidget* view, int fileDescriptor, std::function<void(const PictureUpdate&)> onUpdate)
    : view_(view), fileDescriptor_(fileDescriptor), onUpdate_(std::move(onUpdate)) {
    connectSignal<&PagePicture::onDraw>(view_, "draw", this);
}

PagePicture::~PagePicture() {
    // The signal handler holds a pointer to this object, and the view may outlive it.
    g_signal_handlers_disconnect_by_data(view_, this);
    unmapFile();
}

void PagePicture::unmapFile() {
    if (!mappedPixels_.empty()) munmap(mappedPixels_.data(), mappedPixels_.size_bytes());
    mappedPixels_ = {};
}

bool PagePicture::resize(int width, int height) {
    // If a later step fails, the mapping stays empty, and onDraw then only collects changes.
    unmapFile();
    surface_.reset(cairo_image_surface_create(CAIRO_FORMAT_RGB24, width, height));
    const auto surfaceBytes = cairo_image_surface_get_stride(surface_.get()) * height;
    // The picture is white until the page draws itself.
    std::fill_n(cairo_image_surface_get_data(surface_.get()), surfaceBytes, 0xFF);
    const std::size_t count = static_cast<std::size_t>(width) * static_cast<std::size_t>(height);
    const std::size_t bytes = count * sizeof(std::uint32_t);
    // The file must be long enough before it is mapped, since writing to pages beyond its end
    // would raise SIGBUS.
    if (posix_fallocate(fileDescriptor_, 0, static_cast<off_t>(bytes)) != 0) return false;
    void* memory = mmap(nullptr, bytes, PROT_WRITE, MAP_SHARED, fileDescriptor_, 0);
    if (memory == MAP_FAILED) return false;
    mappedPixels_ = {static_cast<std::uint32_t*>(memory), count};
    // An acknowledgement that is still due for the old size must not hold back the first picture
    // of the new one.
    isAwaitingAcknowledgement_ = false;
    gtk_widget_queue_draw(view_);
    return true;
}

void PagePicture::onUpdateAcknowledged() {
    isAwaitingAcknowledgement_ = false;
    if (!cairo_region_is_empty(changedRegion_.get())) gtk_widget_queue_draw_region(view_, changedRegion_.get());
}

void PagePicture::callWhenPictureSent(std::function<void()> callback) {
    sentCallbacks_.push_back(std::move(callback));
    // Drawing one pixel makes sure that an update follows, even if the page does not change. While
    // an acknowledgement is due, the callback waits with the collected changes.
    gtk_widget_queue_draw_area(view_, 0, 0, 1, 1);
}

// Draws the view into the picture file instead of the virtual display, which is invisible.
gboolean PagePicture::onDraw(cairo_t* windowContext) {
    const Owned<cairo_rectangle_list_t, cairo_rectangle_list_destroy> parts(
        cairo_copy_clip_rectangle_list(windowContext));
    for (const auto& [x, y, width, height] : std::span(parts->rectangles, parts->num_rectangles)) {
        const cairo_rectangle_int_t part{static_cast<int>(x), static_cast<int>(y), static_cast<int>(width),
                                         static_cast<int>(height)};
        // Collected before the return below, so that changes are not lost while nothing can be
        // sent.
        cairo_region_union_rectangle(changedRegion_.get(), &part);
    }
    if (isAwaitingAcknowledgement_ || mappedPixels_.empty()) return true;

    const cairo_rectangle_int_t whole{0, 0, cairo_image_surface_get_width(surface_.get()),
                                      cairo_image_surface_get_height(surface_.get())};
    // The view can be larger than the surface for a while. Rows outside would be copied beyond the
    // end of the mapping.
    cairo_region_intersect_rectangle(changedRegion_.get(), &whole);
    if (cairo_region_is_empty(changedRegion_.get())) return true;
    const Owned<cairo_t, cairo_destroy> cairo(cairo_create(surface_.get()));
    gdk_cairo_region(cairo.get(), changedRegion_.get());
    cairo_clip(cairo.get());
    // Calls the widget's own drawing directly. gtk_widget_draw would emit the "draw" signal again
    // and so come back to onDraw.
    GTK_WIDGET_GET_CLASS(view_)->draw(view_, cairo.get());
    // Cairo requires this before the pixels are read directly.
    cairo_surface_flush(surface_.get());

    const PictureUpdate update{whole.width, whole.height, splitIntoRowRanges(changedRegion_.get())};
    changedRegion_.reset(cairo_region_create());
    for (const auto& rows : update.changedRows) copyRowsToFile(rows);
    // Set before the call, so that an acknowledgement which arrives during onUpdate_ is not
    // overwritten.
    isAwaitingAcknowledgement_ = true;
    onUpdate_(update);
    // The list is emptied first, so a callback can register another one, which then waits for the
    // next picture.
    for (const auto& callback : std::exchange(sentCallbacks_, {})) callback();
    return true;
}

// Copies the rows into the picture file. Cairo's pixels begin with blue, and the game's pixels with red.
void PagePicture::copyRowsToFile(PictureUpdate::RowRange rows) const {
    const int width = cairo_image_surface_get_width(surface_.get());
    const int stride = cairo_image_surface_get_stride(surface_.get());
    for (int row = rows.top; row < rows.top + rows.height; ++row) {
        // The surface's rows can be padded, so they are found by their stride in bytes. Those in
        // the file follow each other without gaps.
        const auto* from =
            reinterpret_cast<const std::uint32_t*>(cairo_image_surface_get_data(surface_.get()) + row * stride);
        std::transform(from, from + width, mappedPixels_.data() + row * width, [](std::uint32_t pixel) {
            // Swaps red and blue and makes the pixel opaque: 0x00112233 becomes 0xFF332211. Cairo
            // leaves the upper byte of this format undefined.
            return 0xFF000000U | (pixel & 0xFF00U) | (pixel & 0xFFU) << 16 | (pixel >> 16 & 0xFFU);
        });
    }
}

}  // namespace engine
