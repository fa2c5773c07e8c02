#pragma once

#include <functional>
#include <queue>
#include <string>
#include <vector>

#include "java/share_plugin.h"
#include "platform/threads/main_thread_dispatcher.h"
#include "sdk/bridge.h"

enum class ErrorCode { NoWhatsApp, NoMail, Other, ShareFailed };

// Receives the results of sharing on the main thread.
class ShareViaListener {
public:
    virtual void onShareCancel() = 0;
    virtual void onShareClosed() = 0;
    // The message is "PermissionDenied" if the picture could not be copied.
    virtual void onShareError(ErrorCode code, std::string message) = 0;

protected:
    ~ShareViaListener() = default;
};

// Shares texts and pictures through other applications on the device. `imageName` is the absolute path of a picture,
// the name of an asset, or "" to share no picture. The device first copies the picture to a folder that other
// applications can read. The player can deny the permission for this.
class ShareViaHandler final : public engine::ShareListener,
                              public quobi::SdkSingleton<ShareViaHandler>,
                              public quobi::ListenerList<ShareViaListener> {
public:
    using SdkSingleton::destruct;

    // Sets the applications that can share only texts, so that they receive no pictures.
    void fillOnlyTextSharingApps(const std::vector<std::string>& apps);
    void share(const std::string& subject, const std::string& text, const std::string& imageName);
    void shareWithApplicationList(const std::vector<std::string>& apps, const std::string& subject,
                                  const std::string& text, const std::string& imageName);
    void shareWithApplicationList(const std::string& apps, const std::string& subject, const std::string& text,
                                  const std::string& imageName);
    void shareViaWhatsApp(const std::string& text);
    void shareViaMail(const std::string& to, const std::string& subject, const std::string& body);

    using PathCallback = std::function<void(bool granted, const std::string& path)>;
    void getExternalStorageImagePath(const std::string& imageName, PathCallback onCopied);

    void onShareResult(int code, const char* message) override;
    void signalOnShareCancel() const { notifyListeners(&ShareViaListener::onShareCancel); }
    void signalOnShareClosed() const { notifyListeners(&ShareViaListener::onShareClosed); }
    void signalOnShareError(ErrorCode code, const std::string& message) const {
        notifyListeners(&ShareViaListener::onShareError, code, message);
    }

private:
    struct PendingImage {
        std::string path;
        PathCallback onCopied;
        quobi::MainThreadDispatcher replyDispatcher = {};  // drops the reply if this request has been removed
    };

    bool loadPlugin();
    bool logAndLoadPlugin(const char* logText, const char* errorText = " Error in loading plugin");
    template <typename... Texts>
    void callPluginWithImage(const char* method, const std::string& imageName, const Texts&... texts);
    void copyNextImage();
    PathCallback makeReplyHandler();
    void onImageCopied(bool granted, const std::string& copyPath);

    quobi::PluginHandle<engine::SharePlugin> plugin_{"ShareVia"};
    // The pictures to copy, one after the other. The first one is being copied, and the others wait.
    std::queue<PendingImage> pendingImages_;
    double copyStartTime_ = 0;         // in seconds since 1970
    std::string unansweredImagePath_;  // the picture whose request was removed, because the device had not replied

public:  // The rest of this class is unused so far, but kept for later features.
    void initShare() { loadPlugin(); }
    void shareWithShortMessage(const std::string& first, const std::string& second, const std::string& third,
                               const std::string& imageName);
    void shareViaTwitter(const std::string& text);
};
