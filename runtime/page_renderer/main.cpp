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

// Hosts the game's web pages; engine/web/page_talk.h has their conversation. It stays for a while after the last page,
// since the next one then opens sooner. It ends at once with the game.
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

    std::unique_ptr<engine::Browser> spare_ = std::make_unique<engine::Browser>();  // for the next page
    std::vector<std::unique_ptr<engine::Page>> pages_;
    unsigned end_ = 0;
};

// What libraries want to keep goes here, and goes with the program.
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
    // The media library makes a list of its plugins, which takes a second or more. Without a copy of the machine's own,
    // it would make one for each page with a video.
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

// The system ends this program when it works for five seconds without coming back here: a page can give the toolkit
// more text than it could ever lay out. A busy machine and a pause do not count.
gboolean beginToCount(gpointer) {
    constexpr itimerval kMostWork{{}, {5, 0}};
    setitimer(ITIMER_PROF, &kMostWork, nullptr);
    return true;
}

// The browser engine reads the machine's proxies itself, but only those that are written out for each scheme. None of
// them is to be asked for a server on this machine, which it would look for on its own.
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
    unsetenv("XDG_CURRENT_DESKTOP");  // or the engine would read the desktop's settings in place of these
}

// For this program and those that it starts.
void arrangeSurroundings() {
    const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    std::error_code none;
    const auto fonts = std::filesystem::canonical(folder / "assets/fonts/fonts.conf", none);
    if (!none) setenv("FONTCONFIG_FILE", fonts.c_str(), true);
    setenv("DISPLAY", engine::startDisplay().c_str(), true);
    setenv("GDK_BACKEND", "x11", true);
    setenv("GSETTINGS_BACKEND", "memory", true);
    setenv("NO_AT_BRIDGE", "1", true);  // nobody reads these pages aloud
    for (const char* name : {"DBUS_SESSION_BUS_ADDRESS", "WAYLAND_DISPLAY", "GTK_MODULES"}) unsetenv(name);
    arrangeProxies();
}

}  // namespace

int main(int count, char** arguments) {
    fcntl(engine::kProgramLine, F_SETFD, FD_CLOEXEC);
    constexpr rlimit kNoCoreDump{};
    setrlimit(RLIMIT_CORE, &kNoCoreDump);
    constexpr rlimit kMostBytes{256 << 20, 256 << 20};  // for a film that a page downloads ahead all the same
    setrlimit(RLIMIT_FSIZE, &kMostBytes);
    signal(SIGXFSZ, SIG_IGN);  // or the page would end with its film
    {
        const OwnFolder folder(arguments[1]);
        arrangeSurroundings();
        gtk_init(&count, &arguments);
        beginToCount(nullptr);
        g_timeout_add_seconds(1, beginToCount, nullptr);
        const Program program;
        gtk_main();
    }
    _exit(0);  // the libraries' own farewells take time
}
