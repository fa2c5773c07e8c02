#include "browser.h"

#include <clocale>
#include <cstdlib>
#include <filesystem>

#include "video.h"

namespace engine {
namespace {

// The memory limit for the process of a page, and for the network process that all pages share.
constexpr unsigned kMaxMemoryMegabytes = 768;

// Turns date fields and similar fields into text fields, because their calendars would open in a separate window, which
// is invisible.
void disableCalendars(WebKitSettings* settings) {
    g_autoptr(WebKitFeatureList) features = webkit_settings_get_all_features();
    for (gsize i = 0; i < webkit_feature_list_get_length(features); ++i) {
        WebKitFeature* feature = webkit_feature_list_get(features, i);
        const bool isInputType = g_str_has_prefix(webkit_feature_get_identifier(feature), "InputType");
        if (isInputType) webkit_settings_set_feature_enabled(settings, feature, false);
    }
}

// Returns whether the browser engine can use a sandbox. Some systems do not allow one. On others, the virtual X display
// has no socket file, which a page needs to reach the display from inside the sandbox. If the test command fails, it
// writes the reason to the standard error output.
bool isSandboxAvailable() {
    const std::string display = std::string("/tmp/.X11-unix/X") + (std::getenv("DISPLAY") + 1);
    const std::string command =
        "bwrap --ro-bind / / --proc /proc --dev /dev --unshare-all --die-with-parent --ro-bind " + display + " " +
        display + " true";
    int status = 1;
    const bool hasRun = g_spawn_command_line_sync(command.c_str(), nullptr, nullptr, &status, nullptr);
    return hasRun && status == 0;
}

}  // namespace

Browser::Browser() {
    static const bool hasSandbox = isSandboxAvailable();
    // OpenGL takes long to load, and this process does not need it. So its drivers are hidden until the page's own
    // process is started, which needs them.
    constexpr char kDrivers[] = "__EGL_VENDOR_LIBRARY_DIRS";
    setenv(kDrivers, "/dev/null", true);
    g_autoptr(WebKitMemoryPressureSettings) memory = webkit_memory_pressure_settings_new();
    webkit_memory_pressure_settings_set_memory_limit(memory, kMaxMemoryMegabytes);
    webkit_memory_pressure_settings_set_kill_threshold(memory, 1);
    webkit_memory_pressure_settings_set_poll_interval(memory, 0.5);
    webkit_website_data_manager_set_memory_pressure_settings(memory);
    g_autoptr(WebKitWebsiteDataManager) data = webkit_website_data_manager_new_ephemeral();
    g_autoptr(WebKitWebContext) context = WEBKIT_WEB_CONTEXT(g_object_new(
        WEBKIT_TYPE_WEB_CONTEXT, "website-data-manager", data, "memory-pressure-settings", memory, nullptr));
    webkit_web_context_set_sandbox_enabled(context, hasSandbox);
    if (const char* fonts = std::getenv("FONTCONFIG_FILE")) {
        webkit_web_context_add_path_to_sandbox(context, std::filesystem::path(fonts).parent_path().c_str(), true);
    }
    webkit_web_context_set_spell_checking_enabled(context, false);
    // Scripts that format numbers fail if the language is "C".
    constexpr const char* kEnglish[] = {"en-US", nullptr};
    if (std::string(setlocale(LC_CTYPE, nullptr)).starts_with("C")) {
        webkit_web_context_set_preferred_languages(context, kEnglish);
    }
    registerVideoScheme(context);
    g_signal_connect(context, "download-started",
                     G_CALLBACK(+[](WebKitWebContext*, WebKitDownload* download) { webkit_download_cancel(download); }),
                     nullptr);

    g_autoptr(WebKitSettings) settings = webkit_settings_new();
    webkit_settings_set_hardware_acceleration_policy(settings, WEBKIT_HARDWARE_ACCELERATION_POLICY_NEVER);
    webkit_settings_set_default_font_family(settings, "sans-serif");
    webkit_settings_set_enable_fullscreen(settings, false);
    // Scripts can request new windows. Page::onCreateWindow decides whether their content is loaded.
    webkit_settings_set_javascript_can_open_windows_automatically(settings, true);
    webkit_settings_set_enable_webgl(settings, false);
    // Disables the page cache. The class Page detects the frames of other sites only while they are being loaded, which
    // does not happen for a page from the cache.
    webkit_settings_set_enable_page_cache(settings, false);
    webkit_settings_set_media_playback_requires_user_gesture(settings, true);
    disableCalendars(settings);
    view_.reset(
        WEBKIT_WEB_VIEW(g_object_new(WEBKIT_TYPE_WEB_VIEW, "web-context", context, "settings", settings, nullptr)));
    g_object_ref_sink(view());
    unsetenv(kDrivers);
    // Reloads the empty view, which starts the processes of the engine early. Running a script would start them, too,
    // but it could keep them alive after the page was closed.
    webkit_web_view_reload(view());
}

Browser::~Browser() {
    // Without this call, a page with an endless loop would continue for some time.
    webkit_web_view_terminate_web_process(view());
    gtk_widget_destroy(GTK_WIDGET(view()));
}

bool Browser::acceptCertificateIfTrusted(GTlsCertificate* certificate, const std::string& host,
                                         const std::string& caCertificatesFile) const {
    if (caCertificatesFile.empty()) return false;
    g_autoptr(GTlsDatabase) database = g_tls_file_database_new(caCertificatesFile.c_str(), nullptr);
    if (!database) return false;
    g_autoptr(GSocketConnectable) identity = g_network_address_new(host.c_str(), 0);
    const bool isGood = g_tls_database_verify_chain(database, certificate, G_TLS_DATABASE_PURPOSE_AUTHENTICATE_SERVER,
                                                    identity, nullptr, G_TLS_DATABASE_VERIFY_NONE, nullptr,
                                                    nullptr) == G_TLS_CERTIFICATE_NO_FLAGS;
    if (isGood) {
        webkit_web_context_allow_tls_certificate_for_host(webkit_web_view_get_context(view()), certificate,
                                                          host.c_str());
    }
    return isGood;
}

}  // namespace engine
