/*
 * Runs a separate program on an input and turns the way it ends into an Outcome. The constructor
 * passes the input as a file in memory, and ask() collects the exit status. An outcome other than
 * Pending is final.
 */
#include "engine/web/rehearsal.h"

#include <spawn.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <cstdio>
#include <memory>

#include "engine/device/files.h"

namespace engine {
namespace {

// 0 when it does not start.
pid_t startProgram(std::FILE* input) {
    const std::string path = folderOfThisCode() + "rehearsal";
    char* const arguments[] = {const_cast<char*>(path.c_str()), nullptr};
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, fileno(input), STDIN_FILENO);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    pid_t program = 0;
    const bool starts = posix_spawn(&program, path.c_str(), &files, nullptr, arguments, environ) == 0;
    posix_spawn_file_actions_destroy(&files);
    return starts ? program : 0;
}

}  // namespace

Rehearsal::Rehearsal(const std::string& input) {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(fdopen(memfd_create("page", MFD_CLOEXEC), "w+"),
                                                               std::fclose);
    // fseek also writes out what fwrite has buffered. The program shares this file position, so
    // without the rewind it would start reading at the end.
    if (file && std::fwrite(input.data(), 1, input.size(), file.get()) == input.size() &&
        std::fseek(file.get(), 0, SEEK_SET) == 0) {
        program_ = startProgram(file.get());
    }
    if (program_ == 0) outcome_ = Outcome::NotHeld;
}

Rehearsal::~Rehearsal() {
    if (outcome() != Outcome::Pending) return;
    // wait() then reaps the killed process, which would otherwise remain as a zombie.
    kill(program_, SIGKILL);
    wait();
}

Rehearsal::Outcome Rehearsal::ask(bool waits) {
    while (outcome_ == Outcome::Pending) {
        int status = 0;
        const pid_t ended = waitpid(program_, &status, waits ? 0 : WNOHANG);
        if (ended == 0) break;
        if (ended == program_) {
            // A signal, such as SIGABRT from a failed assertion, gives Failed just like exit
            // status 1.
            outcome_ = WIFEXITED(status) && WEXITSTATUS(status) == 0 ? Outcome::Passed : Outcome::Failed;
        } else if (errno != EINTR) {
            outcome_ = Outcome::NotHeld;
        }
    }
    return outcome_;
}

}  // namespace engine
