#include "display.h"

#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>

namespace engine {

std::string startVirtualDisplay() {
    constexpr int kReadyDescriptor = 3;
    // The process id makes the number differ from that of the previous display. Otherwise an old display that ends
    // could delete the files of a new display with the same number.
    constexpr int kFirstNumber = 100, kNumberCount = 50'000;
    const std::string name = ":" + std::to_string(kFirstNumber + getpid() % kNumberCount);
    int ends[2] = {-1, -1};
    if (pipe(ends) != 0) return "";
    if (fork() == 0) {
        // Ends the display together with this program. SIGTERM allows the display to delete its files first.
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        dup2(ends[1], kReadyDescriptor);
        closefrom(kReadyDescriptor + 1);
        // The screen has the size of a phone, because the style sheets of pages depend on the screen size. GLX is
        // disabled because it takes longer to load than everything else.
        execlp("Xvfb", "Xvfb", name.c_str(), "-displayfd", "3", "-screen", "0", "400x800x24", "-nolisten", "tcp",
               "-noreset", "-extension", "GLX", nullptr);
        _exit(1);
    }
    close(ends[1]);
    // Xvfb writes a line when it is ready, and closes the pipe if it has failed.
    for (char letter = 0; read(ends[0], &letter, 1) == 1 && letter != '\n';) {
    }
    close(ends[0]);
    return name;
}

}  // namespace engine
