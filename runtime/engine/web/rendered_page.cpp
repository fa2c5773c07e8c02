/*
 * Has a web page drawn by a separate process and fetches the picture strip by strip. The
 * constructor writes the order into a file in memory, starts the process with this file and one
 * end of a socket pair, and asks for the first strip. The answer on the socket is only a byte
 * count; takeStrip() then reads the pixels and the facts from the same file. Once hasEnded_ is
 * set, it stays set.
 */
#include "engine/web/rendered_page.h"

#include <spawn.h>
#include <sys/mman.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <sstream>
#include <thread>

#include "engine/device/files.h"
#include "engine/device/safe_transfer.h"
#include "engine/web/web_view.h"

namespace engine {
namespace {

// While this is set, new orders carry its files, and takeStrip() blocks until the answer is there.
OfflinePages* offline = nullptr;

// 0 when it does not start.
pid_t startProgram(int file, int line) {
    const std::string path = folderOfThisCode() + "page_renderer";
    char* const arguments[] = {const_cast<char*>(path.c_str()), nullptr};
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, file, kPageFile);
    posix_spawn_file_actions_adddup2(&files, line, kPageLine);
    posix_spawn_file_actions_addclosefrom_np(&files, kPageLine + 1);
    pid_t program = 0;
    const bool starts = posix_spawn(&program, path.c_str(), &files, nullptr, arguments, environ) == 0;
    posix_spawn_file_actions_destroy(&files);
    return starts ? program : 0;
}

}  // namespace

OfflinePages::OfflinePages() { offline = this; }
OfflinePages::~OfflinePages() { offline = nullptr; }

RenderedPage::RenderedPage(const std::string& address, Size view, const PageStrip& first)
    : file_(memfd_create("page", MFD_CLOEXEC)) {
    PageOrder order{address, static_cast<int>(view.width), static_cast<int>(view.height), httpRoots()};
    if (offline) order.files = offline->files;
    std::ostringstream text;
    text << order;
    int ends[2] = {-1, -1};
    socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends);
    line_ = ends[0];
    // pwrite leaves the file position at 0, and the program shares that position through its
    // duplicate of the descriptor.
    if (pwrite(file_, text.view().data(), text.view().size(), 0) == std::ssize(text.view())) {
        program_ = startProgram(file_, ends[1]);
    }
    // If the game kept this end open, recv could not report that the program has died.
    close(ends[1]);
    ask(first);
}

RenderedPage::~RenderedPage() {
    close(line_);
    close(file_);
    if (program_ == 0) return;
    // The process is not waited for before this point, so its id still belongs to it even if it
    // has already ended.
    kill(program_, SIGKILL);
    // The system takes a while to clear up behind it.
    std::thread([program = program_] { waitpid(program, nullptr, 0); }).detach();
}

void RenderedPage::ask(const PageStrip& strip) {
    asked_ = strip;
    isDrawing_ = true;
    send(line_, &strip, sizeof strip, MSG_NOSIGNAL | MSG_DONTWAIT);  // a lost line shows when the answer is looked for
}

std::optional<Image> RenderedPage::takeStrip() {
    if (!isDrawing_ || hasEnded_) return {};
    unsigned bytesOfFacts = 0;
    const ssize_t heard = recv(line_, &bytesOfFacts, sizeof bytesOfFacts, offline ? 0 : MSG_DONTWAIT);
    if (heard < 0 && (errno == EAGAIN || errno == EINTR)) return {};
    Image strip(asked_.width, asked_.height);
    const std::size_t size = strip.pixels().size() * sizeof(Color);
    // The count comes from the program, so it is capped before it sizes the buffer. The facts
    // follow the pixels: for a strip of 100 by 50 they begin at byte 5000 * sizeof(Color).
    std::string facts(std::min(bytesOfFacts, kMostBytesOfFacts), 0);
    hasEnded_ = heard != sizeof bytesOfFacts || !readFile(&strip.at(0, 0), size, 0) ||
                !readFile(facts.data(), facts.size(), size);
    if (hasEnded_) return {};
    if (!facts.empty()) std::istringstream(facts) >> facts_;
    isDrawing_ = false;
    return strip;
}

bool RenderedPage::readFile(void* target, std::size_t size, std::size_t from) const {
    return pread(file_, target, size, static_cast<off_t>(from)) == static_cast<ssize_t>(size);
}

}  // namespace engine
