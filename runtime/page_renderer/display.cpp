#include "display.h"

#include <fcntl.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>

namespace engine {

std::string startDisplay() {
    constexpr int kAnswer = 3;
    int ends[2] = {-1, -1};
    if (pipe(ends) != 0) return "";
    if (fork() == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);  // so that it clears up behind itself
        dup2(ends[1], kAnswer);
        dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);  // it tells of each name that is taken
        closefrom(kAnswer + 1);
        // Styles ask for the size of a phone. GLX would take it longer to load than all the rest.
        execlp("Xvfb", "Xvfb", "-displayfd", "3", "-screen", "0", "400x800x24", "-nolisten", "tcp", "-noreset",
               "-extension", "GLX", nullptr);
        _exit(1);
    }
    close(ends[1]);
    std::string name = ":";
    for (char letter = 0; read(ends[0], &letter, 1) == 1 && letter != '\n';) name += letter;
    close(ends[0]);
    return name;
}

}  // namespace engine
