/*
 * Runs a load as a chain of callbacks. The page is fetched, rehearsed and laid out; the files
 * which that layout wanted are fetched, and then the page is rehearsed and laid out again with
 * them. A new style sheet can name further files, so the round repeats until a layout wants
 * nothing, and the limit on files in PageFiles makes it end. While an OfflinePages exists, its
 * files answer in place of the network.
 */
#include "engine/web/page_load.h"

#include "engine/core/main_thread.h"
#include "engine/scene/director.h"
#include "engine/web/page_limits.h"
#include "engine/web/web_view.h"

namespace engine {
namespace {

OfflinePages* offline = nullptr;

}  // namespace

OfflinePages::OfflinePages() { offline = this; }
OfflinePages::~OfflinePages() { offline = nullptr; }

PageLoad::PageLoad(const std::string& address, Size view, Handlers handlers)
    : view_(view), handlers_(std::move(handlers)) {
    fetch(address, [this, address](const HttpResponse& response) { takePage(address, response); });
}

PageLoad::~PageLoad() {
    for (const HttpRequestId& request : requests_) cancelHttp(request);
}

void PageLoad::fetch(const std::string& address, std::function<void(const HttpResponse&)> then) {
    // Holds the load weakly, so a late answer to a dropped load does nothing. During the call it
    // is held firmly, since a handler may let go of the last reference.
    auto answer = [load = Weak<PageLoad>(this), then = std::move(then)](const HttpResponse& response) {
        if (const auto held = load.hold()) then(response);
    };
    if (!offline) return requests_.push_back(httpGet(address, std::move(answer)));
    performOnMainThread([answer, body = offline->files[address]] { answer({true, 200, body}); });
}

void PageLoad::takePage(const std::string& address, const HttpResponse& response) {
    if (!response.movedTo.empty()) return handlers_.moved(response.movedTo);
    if (!response.success) return handlers_.failed(Failure::NoPage);
    page_ = std::make_unique<Page>(address, response.body);
    rehearse();
}

// The game goes on meanwhile.
void PageLoad::rehearse() {
    rehearsal_ = page_->rehearse(view_);
    // The outcome is then there at once, and no polling is scheduled.
    if (offline) rehearsal_->wait();
    if (rehearsal_->outcome() != Rehearsal::Outcome::Pending) return endRehearsal();
    scheduler().schedule(*this, "rehearsal", 0, [this] { endRehearsal(); });
}

void PageLoad::endRehearsal() {
    const auto outcome = rehearsal_->outcome();
    if (outcome == Rehearsal::Outcome::Pending) return;
    scheduler().unschedule(*this, "rehearsal");
    if (outcome == Rehearsal::Outcome::Passed) return layOut();
    // A rehearsal that ran and refused the page means TooLarge; one that ended in any other way is
    // reported as NoPage.
    handlers_.failed(outcome == Rehearsal::Outcome::Failed ? Failure::TooLarge : Failure::NoPage);
}

void PageLoad::layOut() {
    if (!page_->layOut(view_)) return handlers_.failed(Failure::TooLarge);
    const auto wanted = page_->files().takeWanted();
    if (wanted.empty()) return handlers_.loaded(std::move(page_));
    // Set in full before the first fetch, so that an early answer cannot bring the count to zero
    // while others are still to be asked for.
    awaitedFiles_ = wanted.size();
    for (const std::string& address : wanted) {
        fetch(address, [this, address](const HttpResponse& response) {
            // A file that could not be fetched is counted off as well: the page is shown without
            // it.
            response.success ? openFile(address, response.body) : endFile();
        });
    }
}

// Only its content tells what it is.
void PageLoad::openFile(const std::string& address, const std::string& content) {
    const std::size_t pixels = Image::pixelsOf(content);
    if (pixels == 0) page_->files().addStyleSheet(address, content);
    // Each way through this method must reach endFile exactly once. A missed call would leave the
    // load waiting forever, and a second one would start the rehearsal too early.
    if (pixels == 0 || !page_->files().takeRoomFor(pixels)) return endFile();
    // Pictures are cut off at the page's side, but not at its foot.
    const Size place{visibleSize().width, kTallestPage};
    opener_.open(std::make_shared<const std::string>(content), place, [this, address](const Ref<Texture>& picture) {
        // endFile can lead to a handler that drops this load, so it is kept alive until the
        // callback returns.
        const Ref<PageLoad> kept = this;
        if (picture) page_->files().addPicture(address, *picture);
        endFile();
    });
}

void PageLoad::endFile() {
    // The last file starts the next round, in which the layout sees all that have come.
    if (--awaitedFiles_ == 0) rehearse();
}

}  // namespace engine
