#include <fcntl.h>
#include <glib-unix.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <vector>

#include "browser.h"
#include "display.h"
#include "page.h"
#include "video.h"

// Runs the web pages of the game. The messages between the two programs are described in engine/web/page_protocol.h.
// This program continues for some time after the last page was closed, so that the next page opens faster. It ends
// immediately when the game ends.
namespace {

constexpr unsigned kSecondsWithoutAPage = 30;

class Program {
public:
    Program() {
        g_unix_fd_add(engine::kProgramLine, static_cast<GIOCondition>(G_IO_IN | G_IO_HUP), &Program::hear, this);
        endLater();
    }

private:
    static gboolean hear(int line, GIOCondition, gpointer program) {
        char letter = 0;
        iovec part{&letter, 1};
        alignas(cmsghdr) char control[CMSG_SPACE(engine::kMostFilesOfPage * sizeof(int))];
        msghdr message{.msg_iov = &part, .msg_iovlen = 1, .msg_control = control, .msg_controllen = sizeof control};
        if (recvmsg(line, &message, MSG_CMSG_CLOEXEC) <= 0) gtk_main_quit();
        const cmsghdr* files = CMSG_FIRSTHDR(&message);
        if (!files) static_cast<Program*>(program)->setSeen(letter != 0);
        if (!files || files->cmsg_len < CMSG_LEN(2 * sizeof(int))) return true;
        const int* first = reinterpret_cast<const int*>(CMSG_DATA(files));
        const bool hasVideo = files->cmsg_len > CMSG_LEN(2 * sizeof(int));
        static_cast<Program*>(program)->open(first[0], first[1], hasVideo ? first[2] : 0);
        return true;
    }

    void open(int line, int picture, int video) {
        if (end_) g_source_remove(std::exchange(end_, 0));
        auto browser = spare_ ? std::move(spare_) : std::make_unique<engine::Browser>();
        if (video) engine::giveVideo(browser->view(), video);
        pages_.push_back(std::make_unique<engine::Page>(std::move(browser), line, picture,
                                                        [this](engine::Page& page) { forget(page); }));
    }

    void setSeen(bool seen) {
        for (const auto& page : pages_) page->setSeen(seen);
    }

    void forget(const engine::Page& page) {
        std::erase_if(pages_, [&](const auto& each) { return each.get() == &page; });
        if (!pages_.empty()) return;
        spare_ = std::make_unique<engine::Browser>();
        endLater();
    }

    void endLater() {
        end_ = g_timeout_add_seconds(
            kSecondsWithoutAPage, [](gpointer) -> gboolean { return gtk_main_quit(), false; }, nullptr);
    }

    // A browser that is started in advance, so that the next page opens faster.
    std::unique_ptr<engine::Browser> spare_ = std::make_unique<engine::Browser>();
    std::vector<std::unique_ptr<engine::Page>> pages_;
    unsigned end_ = 0;
};

// The folder for all files that libraries want to save. It is deleted at the end of the program.
class OwnFolder {
public:
    explicit OwnFolder(const char* path) : path_(path) {
        takeListOfPlugins();
        for (const char* name : {"HOME", "XDG_CACHE_HOME", "XDG_CONFIG_HOME", "XDG_DATA_HOME"})
            setenv(name, path, true);
        setenv("XDG_RUNTIME_DIR", path_.c_str(), false);
    }
    ~OwnFolder() {
        std::error_code none;
        std::filesystem::remove_all(path_, none);
    }

private:
    // Copies the user's list of media plugins into this folder. Without the copy, the media library would create a new
    // list for each page with a video, which takes a second or more.
    void takeListOfPlugins() const {
        const char* home = std::getenv("HOME");
        const char* cache = std::getenv("XDG_CACHE_HOME");
        const std::string usual = cache ? cache : std::string(home ? home : "") + "/.cache";
        constexpr char kFolder[] = "/gstreamer-1.0";
        std::error_code none;
        std::filesystem::create_directory(path_ + kFolder, none);
        std::filesystem::copy(usual + kFolder, path_ + kFolder, none);
    }

    const std::string path_;
};

// Restarts a timer that ends this program after five seconds of CPU time. The main loop calls this function every
// second. So the program ends only if it is stuck, for example because a page contains more text than GTK can ever lay
// out. A busy machine does not matter, since the timer counts only CPU time.
gboolean beginToCount(gpointer) {
    constexpr itimerval kMostWork{{}, {5, 0}};
    setitimer(ITIMER_PROF, &kMostWork, nullptr);
    return true;
}

// Sets the environment variables from which the browser engine reads the proxies. The engine requires a separate
// variable with a complete URL for each scheme. Servers on this machine are always reached without a proxy.
void arrangeProxies() {
    const auto arrange = [](const char* scheme, std::initializer_list<const char*> names) {
        for (const char* name : names) {
            const std::string proxy = std::getenv(name) ? std::getenv(name) : "";
            if (proxy.empty()) continue;
            setenv(scheme, (proxy.find("://") == proxy.npos ? "http://" + proxy : proxy).c_str(), true);
            return;
        }
    };
    arrange("http_proxy", {"http_proxy", "all_proxy", "ALL_PROXY"});
    arrange("https_proxy", {"https_proxy", "HTTPS_PROXY", "all_proxy", "ALL_PROXY"});
    const char* listed = std::getenv("no_proxy");
    if (!listed) listed = std::getenv("NO_PROXY");
    setenv("no_proxy", (std::string("localhost,127.0.0.0/8,::1,") + (listed ? listed : "")).c_str(), true);
    // If this variable were set, the engine would use the proxy settings of the desktop instead.
    unsetenv("XDG_CURRENT_DESKTOP");
}

// Sets the environment variables of this program and of the processes that it starts.
void arrangeSurroundings() {
    const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    std::error_code none;
    const auto fonts = std::filesystem::canonical(folder / "assets/fonts/fonts.conf", none);
    if (!none) setenv("FONTCONFIG_FILE", fonts.c_str(), true);
    setenv("DISPLAY", engine::startDisplay().c_str(), true);
    setenv("GDK_BACKEND", "x11", true);
    setenv("GSETTINGS_BACKEND", "memory", true);
    setenv("NO_AT_BRIDGE", "1", true);  // disables the interface for screen readers
    for (const char* name : {"DBUS_SESSION_BUS_ADDRESS", "WAYLAND_DISPLAY", "GTK_MODULES"}) unsetenv(name);
    arrangeProxies();
}

}  // namespace

int main(int count, char** arguments) {
    fcntl(engine::kProgramLine, F_SETFD, FD_CLOEXEC);
    constexpr rlimit kNoCoreDump{};
    setrlimit(RLIMIT_CORE, &kNoCoreDump);
    // Limits the temporary file of a video that a page downloads in advance.
    constexpr rlimit kMostBytes{256 << 20, 256 << 20};
    setrlimit(RLIMIT_FSIZE, &kMostBytes);
    // Otherwise this signal would end the process of a page whose video exceeds the limit.
    signal(SIGXFSZ, SIG_IGN);
    {
        const OwnFolder folder(arguments[1]);
        arrangeSurroundings();
        gtk_init(&count, &arguments);
        beginToCount(nullptr);
        g_timeout_add_seconds(1, beginToCount, nullptr);
        const Program program;
        gtk_main();
    }
    _exit(0);  // skips the cleanup of the libraries, which takes time
}
