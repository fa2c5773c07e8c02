#include "display.h"

#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>

namespace engine {

std::string startDisplay() {
    constexpr int kAnswer = 3;
    // Each display gets another number: when one ends, it deletes the files of a later one with the same number.
    constexpr int kFirst = 100, kNumbers = 50'000;
    const std::string name = ":" + std::to_string(kFirst + getpid() % kNumbers);
    int ends[2] = {-1, -1};
    if (pipe(ends) != 0) return "";
    if (fork() == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);  // so that it clears up behind itself
        dup2(ends[1], kAnswer);
        closefrom(kAnswer + 1);
        // Styles ask for the size of a phone. GLX would take it longer to load than all the rest.
        execlp("Xvfb", "Xvfb", name.c_str(), "-displayfd", "3", "-screen", "0", "400x800x24", "-nolisten", "tcp",
               "-noreset", "-extension", "GLX", nullptr);
        _exit(1);
    }
    close(ends[1]);
    // It answers with a line when it is ready, and hangs up when it has failed.
    for (char letter = 0; read(ends[0], &letter, 1) == 1 && letter != '\n';) {
    }
    close(ends[0]);
    return name;
}

}  // namespace engine
