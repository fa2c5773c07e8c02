#include "display.h"

#include <fcntl.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>

namespace engine {
namespace {

constexpr int kFirstNumber = 100;  // beyond those of people's own displays
constexpr int kNumbers = 50'000;

}  // namespace

std::string startDisplay() {
    // Of several servers that look for a free number at a time, one may take away another's socket. Ours has its own.
    const std::string name = ":" + std::to_string(kFirstNumber + getpid() % kNumbers);
    constexpr int kAnswer = 3;
    int ends[2] = {-1, -1};
    if (pipe(ends) != 0) return "";
    if (fork() == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);  // so that it clears up behind itself
        dup2(ends[1], kAnswer);
        dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);  // its warnings are of no use to players
        closefrom(kAnswer + 1);
        // Styles ask for the size of a phone. GLX would take it longer to load than all the rest.
        execlp("Xvfb", "Xvfb", name.c_str(), "-displayfd", "3", "-screen", "0", "400x800x24", "-nolisten", "tcp",
               "-noreset", "-extension", "GLX", nullptr);
        _exit(1);
    }
    close(ends[1]);
    for (char letter = 0; read(ends[0], &letter, 1) == 1 && letter != '\n';) {  // it listens from then on
    }
    close(ends[0]);
    return name;
}

}  // namespace engine
