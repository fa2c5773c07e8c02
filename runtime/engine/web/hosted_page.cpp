/*
 * Exchanges messages with a page in another process over a socket, and copies the page's picture
 * from a memory file that both share. Commands wait in a queue and are sent in order, whenever a
 * command is added or an event is requested. A failed connection stays failed, and no more events
 * are received from it.
 */
#include "engine/web/hosted_page.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/mman.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <vector>

#include "engine/web/renderer_process.h"

namespace engine {

HostedPage::HostedPage(const std::string& videoPath)
    : pictureDescriptor_(memfd_create("page", MFD_CLOEXEC)), receiveBuffer_(kMaxMessageBytes, 0) {
    // If socketpair() fails, both stay -1. The first recv() then fails too and marks the
    // connection as failed.
    int sockets[2] = {-1, -1};
    // SOCK_SEQPACKET keeps the limits of messages, so each recv() gets one whole message.
    socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, sockets);
    connectionDescriptor_ = sockets[0];
    std::vector<int> descriptors{sockets[1], pictureDescriptor_};
    const int videoDescriptor = videoPath.empty() ? -1 : open(videoPath.c_str(), O_RDONLY | O_CLOEXEC);
    // The video comes last, so the places of the other two do not depend on it.
    if (videoDescriptor >= 0) descriptors.push_back(videoDescriptor);
    openPageInRenderer(descriptors);
    // The game must not keep the page's end open, or it would not notice when the page ends.
    close(sockets[1]);
    if (videoDescriptor >= 0) close(videoDescriptor);
}

HostedPage::~HostedPage() {
    close(connectionDescriptor_);
    close(pictureDescriptor_);
}

void HostedPage::setSize(const PageSize& size, float pixelsPerPoint) {
    size_ = size;
    pixelsPerPoint_ = pixelsPerPoint;
    // The old picture has the old size. The next update in the new size creates another.
    picture_ = nullptr;
    sendCommand(size);
}

void HostedPage::sendCommand(const PageCommand& command) {
    std::string bytes = serialize(command);
    if (bytes.size() > kMaxMessageBytes) return;
    unsentCommands_.push_back(std::move(bytes));
    sendUnsentCommands();
}

// The buffer of the connection is full while the page is busy. The remaining commands are then sent in a later frame.
void HostedPage::sendUnsentCommands() {
    const auto sendNext = [this] {
        const std::string& bytes = unsentCommands_.front();
        // MSG_NOSIGNAL turns a write to a page that has ended into an error instead of a signal
        // that would end the game.
        return send(connectionDescriptor_, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT) >= 0;
    };
    while (!unsentCommands_.empty() && sendNext()) unsentCommands_.pop_front();
}

std::optional<PageEvent> HostedPage::receiveEvent() {
    sendUnsentCommands();
    if (hasConnectionFailed_) return {};
    const ssize_t receivedBytes =
        recv(connectionDescriptor_, receiveBuffer_.data(), receiveBuffer_.size(), MSG_DONTWAIT);
    if (receivedBytes < 0 && (errno == EAGAIN || errno == EINTR)) return {};
    // Zero bytes mean that the page has closed the connection. A message that cannot be decoded
    // also counts as a failure.
    auto event = receivedBytes > 0
                     ? deserialize<PageEvent>({receiveBuffer_.data(), static_cast<std::size_t>(receivedBytes)})
                     : std::nullopt;
    hasConnectionFailed_ = !event;
    return event;
}

void HostedPage::applyPictureUpdate(const PictureUpdate& update) {
    // Updates from before a change of size are skipped, but still acknowledged below.
    if (update.width == size_.width && update.height == size_.height) {
        if (!picture_) picture_ = create<Texture>(Image(update.width, update.height, colors::white), pixelsPerPoint_);
        for (const auto& [top, height] : update.changedRows) {
            picture_->writeRows(top, height, [this, top = top](std::span<Color> rows) {
                // Rows follow each other without gaps: in a width of 800, row 10 starts at pixel
                // 8000.
                const off_t from = static_cast<off_t>(sizeof(Color)) * top * picture_->pixelWidth();
                if (pread(pictureDescriptor_, rows.data(), rows.size_bytes(), from) !=
                    std::ssize(std::as_bytes(rows))) {
                    hasConnectionFailed_ = true;
                }
            });
        }
    }
    sendCommand(PictureUpdateAcknowledged{});
}

void HostedPage::waitForEvent() const {
    pollfd polled{connectionDescriptor_, POLLIN, 0};
    // Waits at most 100 milliseconds and receives nothing itself. It also returns early if the
    // connection is closed.
    poll(&polled, 1, 100);
}

}  // namespace engine
