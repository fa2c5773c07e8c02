#include "engine/web/page_program.h"

#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <string>
#include <thread>

#include "engine/device/files.h"
#include "engine/web/page_talk.h"

namespace engine {
namespace {

int program = -1;  // the game's end of the control connection; -1 before the renderer is started

// Creates a folder for the temporary files of the renderer's libraries.
std::string newFolder() {
    const char* wished = std::getenv("TMPDIR");
    for (const std::string parent : {wished && *wished ? wished : "/tmp", "/tmp"}) {
        std::string path = parent + "/page_renderer.XXXXXX";
        if (mkdtemp(path.data())) return path;
    }
    return "";
}

int spawnProgram() {
    int ends[2] = {-1, -1};
    if (socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends) != 0) return -1;
    const std::string path = folderOfThisCode() + "page_renderer";
    const std::string folder = newFolder();
    char* const arguments[] = {const_cast<char*>(path.c_str()), const_cast<char*>(folder.c_str()), nullptr};
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, ends[1], kProgramLine);
    posix_spawn_file_actions_addclosefrom_np(&files, kProgramLine + 1);
    // The renderer must receive all signals, even if the game blocks or ignores them. It needs a separate session,
    // because Ctrl+C in the game's terminal would otherwise end it before it has deleted its files.
    posix_spawnattr_t signals;
    posix_spawnattr_init(&signals);
    sigset_t none, all;
    sigemptyset(&none);
    sigfillset(&all);
    posix_spawnattr_setsigmask(&signals, &none);
    posix_spawnattr_setsigdefault(&signals, &all);
    posix_spawnattr_setflags(&signals, POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF | POSIX_SPAWN_SETSID);
    pid_t started = 0;
    const bool starts = posix_spawn(&started, path.c_str(), &files, &signals, arguments, environ) == 0;
    posix_spawnattr_destroy(&signals);
    posix_spawn_file_actions_destroy(&files);
    close(ends[1]);
    const auto clearUp = [started, folder] {
        waitpid(started, nullptr, 0);
        std::error_code none;
        // A renderer that was killed could not delete this folder itself.
        std::filesystem::remove_all(folder, none);
    };
    if (starts) std::thread(clearUp).detach();
    return ends[0];
}

bool hand(std::span<const int> files) {
    char letter = 0;
    iovec part{&letter, 1};
    alignas(cmsghdr) char control[CMSG_SPACE(kMostFilesOfPage * sizeof(int))] = {};
    const msghdr message{
        .msg_iov = &part, .msg_iovlen = 1, .msg_control = control, .msg_controllen = CMSG_SPACE(files.size_bytes())};
    cmsghdr* header = CMSG_FIRSTHDR(&message);
    header->cmsg_level = SOL_SOCKET;
    header->cmsg_type = SCM_RIGHTS;
    header->cmsg_len = CMSG_LEN(files.size_bytes());
    std::memcpy(CMSG_DATA(header), files.data(), files.size_bytes());
    return sendmsg(program, &message, MSG_NOSIGNAL | MSG_DONTWAIT) == 1;
}

}  // namespace

void openInPageProgram(std::span<const int> files) {
    if (program >= 0 && hand(files)) return;
    // The renderer has ended, or was not started yet.
    if (program >= 0) close(program);
    program = spawnProgram();
    hand(files);
}

void startPageProgram() {
    if (program < 0) program = spawnProgram();
}

void setPagesSeen(bool seen) {
    const char letter = seen ? 1 : 0;
    if (program >= 0) send(program, &letter, 1, MSG_NOSIGNAL | MSG_DONTWAIT);
}

}  // namespace engine
