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
#include "page_dialog.h"
#include "video.h"

// This program renders the web pages of the game. The messages between the game and this program are described in
// engine/web/page_protocol.h. After the last page was closed, the program continues for some time, so that the next
// page opens faster. When the game ends, the program ends immediately.
namespace {

constexpr unsigned kIdleSecondsBeforeExit = 30;

class PageRenderer {
public:
    PageRenderer() {
        g_unix_fd_add(engine::kControlDescriptor, static_cast<GIOCondition>(G_IO_IN | G_IO_HUP),
                      &PageRenderer::onControlMessage, this);
        startExitTimer();
    }

private:
    static gboolean onControlMessage(int connection, GIOCondition, gpointer self) {
        char letter = 0;
        iovec part{&letter, 1};
        alignas(cmsghdr) char control[CMSG_SPACE(engine::kMaxDescriptorsPerPage * sizeof(int))];
        msghdr message{.msg_iov = &part, .msg_iovlen = 1, .msg_control = control, .msg_controllen = sizeof control};
        if (recvmsg(connection, &message, MSG_CMSG_CLOEXEC) <= 0) return gtk_main_quit(), true;
        const cmsghdr* files = CMSG_FIRSTHDR(&message);
        if (!files) static_cast<PageRenderer*>(self)->setPagesVisible(letter != 0);
        if (!files || files->cmsg_len < CMSG_LEN(2 * sizeof(int))) return true;
        const int* first = reinterpret_cast<const int*>(CMSG_DATA(files));
        const bool hasVideo = files->cmsg_len > CMSG_LEN(2 * sizeof(int));
        static_cast<PageRenderer*>(self)->openPage(first[0], first[1], hasVideo ? first[2] : 0);
        return true;
    }

    void openPage(int connection, int pictureDescriptor, int videoDescriptor) {
        if (exitTimerId_) g_source_remove(std::exchange(exitTimerId_, 0));
        auto browser = spareBrowser_ ? std::move(spareBrowser_) : std::make_unique<engine::Browser>();
        if (videoDescriptor) engine::setVideoFile(browser->view(), videoDescriptor);
        pages_.push_back(std::make_unique<engine::Page>(std::move(browser), connection, pictureDescriptor,
                                                        [this](engine::Page& page) { removePage(page); }));
    }

    void setPagesVisible(bool areVisible) {
        for (const auto& page : pages_) page->setVisible(areVisible);
    }

    void removePage(const engine::Page& page) {
        std::erase_if(pages_, [&](const auto& each) { return each.get() == &page; });
        if (!pages_.empty()) return;
        spareBrowser_ = std::make_unique<engine::Browser>();
        startExitTimer();
    }

    void startExitTimer() {
        exitTimerId_ = g_timeout_add_seconds(
            kIdleSecondsBeforeExit, [](gpointer) -> gboolean { return gtk_main_quit(), false; }, nullptr);
    }

    // A browser that is started in advance, so that the next page opens faster.
    std::unique_ptr<engine::Browser> spareBrowser_ = std::make_unique<engine::Browser>();
    std::vector<std::unique_ptr<engine::Page>> pages_;
    unsigned exitTimerId_ = 0;
};

// The folder for the files that libraries save. It is deleted at the end of the program.
class TemporaryFolder {
public:
    explicit TemporaryFolder(const char* path) : path_(path) {
        copyMediaPluginList();
        for (const char* name : {"HOME", "XDG_CACHE_HOME", "XDG_CONFIG_HOME", "XDG_DATA_HOME"})
            setenv(name, path, true);
        setenv("XDG_RUNTIME_DIR", path_.c_str(), false);
    }
    ~TemporaryFolder() {
        std::error_code none;
        std::filesystem::remove_all(path_, none);
    }

private:
    // Copies the user's list of media plugins into this folder. Without the copy, the media library would have to
    // create a new list, which takes a second or more.
    void copyMediaPluginList() const {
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
// second. So the timer expires only if the program is stuck, for example because the dialog of a page contains more
// text than GTK can ever lay out. A busy machine does not matter, since the timer counts only CPU time.
gboolean restartWatchdog(gpointer) {
    constexpr itimerval kMaxCpuTime{{}, {5, 0}};
    setitimer(ITIMER_PROF, &kMaxCpuTime, nullptr);
    return true;
}

// Sets the environment variables from which the browser engine reads the proxies. There is a separate variable with a
// complete URL for each scheme. Servers on this machine are always reached without a proxy.
void configureProxies() {
    const auto setProxy = [](const char* scheme, std::initializer_list<const char*> names) {
        for (const char* name : names) {
            const std::string proxy = std::getenv(name) ? std::getenv(name) : "";
            if (proxy.empty()) continue;
            setenv(scheme, (proxy.find("://") == proxy.npos ? "http://" + proxy : proxy).c_str(), true);
            return;
        }
    };
    setProxy("http_proxy", {"http_proxy", "all_proxy", "ALL_PROXY"});
    setProxy("https_proxy", {"https_proxy", "HTTPS_PROXY", "all_proxy", "ALL_PROXY"});
    // Without a value for https, the browser engine would use the proxy for http, which may not support https.
    setenv("https_proxy", "direct://", false);
    const char* excludedHosts = std::getenv("no_proxy");
    if (!excludedHosts) excludedHosts = std::getenv("NO_PROXY");
    setenv("no_proxy", (std::string("localhost,127.0.0.0/8,::1,") + (excludedHosts ? excludedHosts : "")).c_str(),
           true);
    // If this variable were set, the engine would use the proxy settings of the desktop instead.
    unsetenv("XDG_CURRENT_DESKTOP");
}

// Starts the virtual display. Sets the environment variables of this program and of the processes that it starts.
void configureEnvironment() {
    const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    std::error_code none;
    const auto fonts = std::filesystem::canonical(folder / "assets/fonts/fonts.conf", none);
    if (!none) setenv("FONTCONFIG_FILE", fonts.c_str(), true);
    setenv("DISPLAY", engine::startVirtualDisplay().c_str(), true);
    setenv("GDK_BACKEND", "x11", true);
    setenv("GSETTINGS_BACKEND", "memory", true);
    setenv("NO_AT_BRIDGE", "1", true);  // disables the interface for screen readers
    for (const char* name : {"DBUS_SESSION_BUS_ADDRESS", "WAYLAND_DISPLAY", "GTK_MODULES"}) unsetenv(name);
    configureProxies();
}

}  // namespace

int main(int count, char** arguments) {
    fcntl(engine::kControlDescriptor, F_SETFD, FD_CLOEXEC);
    constexpr rlimit kNoCoreDump{};
    setrlimit(RLIMIT_CORE, &kNoCoreDump);
    // Limits the size of each file that is written, such as the temporary file of a video.
    constexpr rlimit kMaxFileSize{256 << 20, 256 << 20};
    setrlimit(RLIMIT_FSIZE, &kMaxFileSize);
    // Otherwise this signal would end the process of a page whose video exceeds the limit.
    signal(SIGXFSZ, SIG_IGN);
    {
        const TemporaryFolder folder(arguments[1]);
        configureEnvironment();
        gtk_init(&count, &arguments);
        engine::PageDialog::showFormErrors();
        restartWatchdog(nullptr);
        g_timeout_add_seconds(1, restartWatchdog, nullptr);
        const PageRenderer program;
        gtk_main();
    }
    _exit(0);  // skips the cleanup of the libraries, which takes time
}
