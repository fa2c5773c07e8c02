#pragma once

#include <functional>
#include <queue>
#include <string>
#include <vector>

#include "java/share_plugin.h"
#include "platform/threads/main_thread_link.h"
#include "sdk/bridge.h"

enum class ErrorCode { NoWhatsApp, NoMail, Other, ShareFailed };

// Called on the main thread.
class ShareViaListener {
public:
    virtual void onShareCancel() = 0;
    virtual void onShareClosed() = 0;
    virtual void onShareError(ErrorCode code, std::string message) = 0;  // "PermissionDenied" for an image

protected:
    ~ShareViaListener() = default;
};

// Hands texts and pictures to the device's other applications. A picture is named as a file of the game, "" stands
// for none; the device first copies it to where the others may read it, which the player can refuse.
class ShareViaHandler final : public engine::ShareListener,
                              public quobi::SingleBridge<ShareViaHandler>,
                              public quobi::ListenerList<ShareViaListener> {
public:
    using SingleBridge::destruct;

    // The applications that shall get no picture.
    void fillOnlyTextSharingApps(const std::vector<std::string>& apps);
    void share(const std::string& subject, const std::string& text, const std::string& imageName);
    void shareWithApplicationList(const std::vector<std::string>& apps, const std::string& subject,
                                  const std::string& text, const std::string& imageName);
    void shareWithApplicationList(const std::string& apps, const std::string& subject, const std::string& text,
                                  const std::string& imageName);
    void shareViaWhatsApp(const std::string& text);
    void shareViaMail(const std::string& to, const std::string& subject, const std::string& body);

    using PathCallback = std::function<void(bool granted, const std::string& path)>;
    void getExternalStorageImagePath(const std::string& imageName, PathCallback done);

    void onShareResult(int code, const char* message) override;
    void signalOnShareCancel() const { tell(&ShareViaListener::onShareCancel); }
    void signalOnShareClosed() const { tell(&ShareViaListener::onShareClosed); }
    void signalOnShareError(ErrorCode code, const std::string& message) const {
        tell(&ShareViaListener::onShareError, code, message);
    }

private:
    struct WaitingImage {
        std::string path;
        PathCallback done;
    };

    bool load();
    bool loadFor(const char* logText, const char* problem = " Error in loading plugin");
    template <typename... Texts>
    void callWithImage(const char* method, const std::string& imageName, const Texts&... texts);
    void copyNextImage();

    quobi::BridgePlugin<engine::SharePlugin> plugin_{"ShareVia"};
    std::queue<WaitingImage> images_;  // the first one is being copied
    const quobi::MainThreadLink main_thread_;

public:  // Spare: nothing calls these.
    void initShare() { load(); }
    void shareWithShortMessage(const std::string& first, const std::string& second, const std::string& third,
                               const std::string& imageName);
    void shareViaTwitter(const std::string& text);
};
