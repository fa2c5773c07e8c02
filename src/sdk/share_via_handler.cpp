#include "sdk/share_via_handler.h"

#include <filesystem>
#include <utility>

#include "engine/device/device_clock.h"
#include "engine/device/files.h"
#include "platform/device/device_helper.h"

namespace {

constexpr char kTag[] = "ShareViaHandler";
constexpr double kReplyWaitSeconds = 15;  // After this time, a new request replaces the one without a reply.

enum Result { Cancelled = 2, Closed = 4, FirstError = 5, LastError = 8 };

void log(quobi::Log::LOGLEVEL level, const char* text) { quobi::Log::getInstance()->writeLog(level, kTag, "%s", text); }

std::string join(const std::vector<std::string>& names) {
    std::string joined;
    for (const std::string& name : names) joined.append(&name == &names.front() ? "" : ",").append(name);
    return joined;
}

bool isCopyOf(const std::string& imagePath, const std::string& copyPath) {
    return !imagePath.empty() &&
           std::filesystem::path(imagePath).filename() == std::filesystem::path(copyPath).filename();
}

}  // namespace

bool ShareViaHandler::loadPlugin() { return plugin_.load(kTag, this); }

bool ShareViaHandler::logAndLoadPlugin(const char* logText, const char* errorText) {
    log(quobi::Log::Debug, logText);
    if (loadPlugin()) return true;
    if (errorText) log(quobi::Log::Error, errorText);
    return false;
}

void ShareViaHandler::fillOnlyTextSharingApps(const std::vector<std::string>& apps) {
    if (logAndLoadPlugin("fillOnlyTextSharingApps called", nullptr))
        plugin_.call("fillOnlyTextSharingApps", join(apps));
}

void ShareViaHandler::share(const std::string& subject, const std::string& text, const std::string& imageName) {
    if (logAndLoadPlugin("share called", nullptr)) callPluginWithImage("share", imageName, subject, text);
}

void ShareViaHandler::shareWithApplicationList(const std::vector<std::string>& apps, const std::string& subject,
                                               const std::string& text, const std::string& imageName) {
    shareWithApplicationList(join(apps), subject, text, imageName);
}

void ShareViaHandler::shareWithApplicationList(const std::string& apps, const std::string& subject,
                                               const std::string& text, const std::string& imageName) {
    if (logAndLoadPlugin("share called"))
        callPluginWithImage("shareWithApplicationList", imageName, apps, subject, text);
}

void ShareViaHandler::shareViaWhatsApp(const std::string& text) {
    if (logAndLoadPlugin("shareViaWhatsApp called")) plugin_.call("shareViaWhatsApp", text);
}

void ShareViaHandler::shareViaMail(const std::string& to, const std::string& subject, const std::string& body) {
    if (logAndLoadPlugin("shareViaMail called")) plugin_.call("shareViaMail", to, subject, body);
}

template <typename... Texts>
void ShareViaHandler::callPluginWithImage(const char* method, const std::string& imageName, const Texts&... texts) {
    getExternalStorageImagePath(imageName, [=, this](bool granted, const std::string& path) {
        if (granted) {
            plugin_.call(method, texts..., path);
        } else {
            onShareResult(LastError, "PermissionDenied");
        }
    });
}

void ShareViaHandler::getExternalStorageImagePath(const std::string& imageName, PathCallback onCopied) {
    if (imageName.empty()) return onCopied(true, "");
    // The device may never reply, for example because the player has left its question for the permission.
    if (!pendingImages_.empty() && engine::unixTime() - copyStartTime_ >= kReplyWaitSeconds) {
        unansweredImagePath_ = pendingImages_.front().path;
        pendingImages_ = {};
    }
    pendingImages_.push({engine::fullPath(imageName), std::move(onCopied)});
    if (pendingImages_.size() == 1) copyNextImage();
}

// Copies only one picture at a time, because the device's reply does not tell which picture was copied.
void ShareViaHandler::copyNextImage() {
    copyStartTime_ = engine::unixTime();
    quobi::DeviceHelper::getInstance()->saveAndGetImagePathInExternalStorage(pendingImages_.front().path,
                                                                             makeReplyHandler());
}

ShareViaHandler::PathCallback ShareViaHandler::makeReplyHandler() {
    return pendingImages_.front().replyDispatcher.bindToOwner(
        [this](bool granted, const std::string& copyPath) { onImageCopied(granted, copyPath); });
}

// The reply may be a late one to the request that was removed. Only the name of the copy can show this. A denied
// permission counts for all pictures.
void ShareViaHandler::onImageCopied(bool granted, const std::string& copyPath) {
    if (isCopyOf(unansweredImagePath_, copyPath) && !isCopyOf(pendingImages_.front().path, copyPath)) {
        unansweredImagePath_.clear();
        return quobi::DeviceHelper::getInstance()->awaitImagePath(makeReplyHandler());
    }
    const PathCallback done = std::move(pendingImages_.front().onCopied);
    pendingImages_.pop();
    if (!pendingImages_.empty()) copyNextImage();
    done(granted, copyPath);
}

void ShareViaHandler::onShareResult(int code, const char* message) {
    log(quobi::Log::Debug, "onShareResult");
    if (code == Cancelled) return signalOnShareCancel();
    if (code == Closed) return signalOnShareClosed();
    if (code >= FirstError && code <= LastError) signalOnShareError(ErrorCode(code - FirstError), message);
}

void ShareViaHandler::shareWithShortMessage(const std::string& first, const std::string& second,
                                            const std::string& third, const std::string& imageName) {
    if (logAndLoadPlugin("shareWithShortMessage called")) {
        callPluginWithImage("shareWithShortMessage", imageName, first, second, third);
    }
}

void ShareViaHandler::shareViaTwitter(const std::string& text) {
    if (logAndLoadPlugin("shareViaTwitter called", "Error in loading plugin")) plugin_.call("shareViaTwitter", text);
}
