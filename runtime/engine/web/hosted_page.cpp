#include "engine/web/hosted_page.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/mman.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <vector>

#include "engine/web/page_program.h"

namespace engine {

HostedPage::HostedPage(const std::string& video)
    : file_(memfd_create("page", MFD_CLOEXEC)), bytes_(kLongestMessage, 0) {
    int ends[2] = {-1, -1};
    socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends);
    line_ = ends[0];
    std::vector<int> files{ends[1], file_};
    const int film = video.empty() ? -1 : open(video.c_str(), O_RDONLY | O_CLOEXEC);
    if (film >= 0) files.push_back(film);
    openInPageProgram(files);
    close(ends[1]);
    if (film >= 0) close(film);
}

HostedPage::~HostedPage() {
    close(line_);
    close(file_);
}

void HostedPage::setView(const PageSize& view, float density) {
    view_ = view;
    density_ = density;
    picture_ = nullptr;
    say(view);
}

void HostedPage::say(const PageOrder& order) {
    const std::string bytes = packed(order);
    if (bytes.size() > kLongestMessage) return;
    // A lost connection is noticed in receiveEvent, so errors are ignored here.
    send(line_, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
}

std::optional<PageNews> HostedPage::hear() {
    if (hasEnded_) return {};
    const ssize_t heard = recv(line_, bytes_.data(), bytes_.size(), MSG_DONTWAIT);
    if (heard < 0 && (errno == EAGAIN || errno == EINTR)) return {};
    auto news = heard > 0 ? unpacked<PageNews>({bytes_.data(), static_cast<std::size_t>(heard)}) : std::nullopt;
    hasEnded_ = !news;
    return news;
}

void HostedPage::take(const PictureNews& news) {
    if (news.width == view_.width && news.height == view_.height) {
        if (!picture_) picture_ = create<Texture>(Image(news.width, news.height, colors::white), density_);
        for (const auto& [top, height] : news.bands) {
            picture_->writeRows(top, height, [this, top = top](std::span<Color> rows) {
                const off_t from = static_cast<off_t>(sizeof(Color)) * top * picture_->pixelsAcross();
                if (pread(file_, rows.data(), rows.size_bytes(), from) != std::ssize(std::as_bytes(rows))) {
                    hasEnded_ = true;
                }
            });
        }
    }
    say(PictureTaken{});
}

void HostedPage::waitForNews() const {
    pollfd line{line_, POLLIN, 0};
    poll(&line, 1, 100);
}

}  // namespace engine
