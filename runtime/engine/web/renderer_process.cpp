#include "engine/web/renderer_process.h"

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
#include "engine/web/page_protocol.h"

namespace engine {
namespace {

int controlConnection = -1;  // the game's end of the control connection; -1 before the renderer is started

// Creates a folder for the temporary files of the renderer's libraries.
std::string createTemporaryFolder() {
    const char* configuredFolder = std::getenv("TMPDIR");
    for (const std::string parent : {configuredFolder && *configuredFolder ? configuredFolder : "/tmp", "/tmp"}) {
        std::string path = parent + "/page_renderer.XXXXXX";
        if (mkdtemp(path.data())) return path;
    }
    return "";
}

int startRendererProcess() {
    int ends[2] = {-1, -1};
    if (socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends) != 0) return -1;
    const std::string path = programFolder() + "page_renderer";
    const std::string folder = createTemporaryFolder();
    char* const arguments[] = {const_cast<char*>(path.c_str()), const_cast<char*>(folder.c_str()), nullptr};
    posix_spawn_file_actions_t fileActions;
    posix_spawn_file_actions_init(&fileActions);
    posix_spawn_file_actions_adddup2(&fileActions, ends[1], kControlDescriptor);
    posix_spawn_file_actions_addclosefrom_np(&fileActions, kControlDescriptor + 1);
    // The renderer must receive all signals, even if the game blocks or ignores them. It needs a separate session,
    // because Ctrl+C in the game's terminal would otherwise end it before it has deleted its files.
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    sigset_t none, all;
    sigemptyset(&none);
    sigfillset(&all);
    posix_spawnattr_setsigmask(&attributes, &none);
    posix_spawnattr_setsigdefault(&attributes, &all);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF | POSIX_SPAWN_SETSID);
    pid_t started = 0;
    const bool hasStarted = posix_spawn(&started, path.c_str(), &fileActions, &attributes, arguments, environ) == 0;
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&fileActions);
    close(ends[1]);
    const auto cleanUp = [started, folder] {
        waitpid(started, nullptr, 0);
        std::error_code none;
        // A renderer that was killed could not delete this folder itself.
        std::filesystem::remove_all(folder, none);
    };
    if (hasStarted) std::thread(cleanUp).detach();
    return ends[0];
}

bool sendDescriptors(std::span<const int> descriptors) {
    char letter = 0;
    iovec part{&letter, 1};
    alignas(cmsghdr) char control[CMSG_SPACE(kMaxDescriptorsPerPage * sizeof(int))] = {};
    const msghdr message{.msg_iov = &part,
                         .msg_iovlen = 1,
                         .msg_control = control,
                         .msg_controllen = CMSG_SPACE(descriptors.size_bytes())};
    cmsghdr* header = CMSG_FIRSTHDR(&message);
    header->cmsg_level = SOL_SOCKET;
    header->cmsg_type = SCM_RIGHTS;
    header->cmsg_len = CMSG_LEN(descriptors.size_bytes());
    std::memcpy(CMSG_DATA(header), descriptors.data(), descriptors.size_bytes());
    return sendmsg(controlConnection, &message, MSG_NOSIGNAL | MSG_DONTWAIT) == 1;
}

}  // namespace

void openPageInRenderer(std::span<const int> descriptors) {
    if (controlConnection >= 0 && sendDescriptors(descriptors)) return;
    // The renderer has ended, or was not started yet.
    if (controlConnection >= 0) close(controlConnection);
    controlConnection = startRendererProcess();
    sendDescriptors(descriptors);
}

void startPageRenderer() {
    if (controlConnection < 0) controlConnection = startRendererProcess();
}

void setPagesVisible(bool areVisible) {
    const char letter = areVisible ? 1 : 0;
    if (controlConnection >= 0) send(controlConnection, &letter, 1, MSG_NOSIGNAL | MSG_DONTWAIT);
}

}  // namespace engine
