#pragma once

#include "sdk/quobi_video_ads_handler.h"
#include "sdk/video_controller.h"

// Passes the events of question videos to the controller.
class VideoDownloadListener final : public quobi::QuobiVideoAdsListener {
public:
    explicit VideoDownloadListener(QuestionVideoController& controller) : controller_(controller) {}

    void onAdsReceived(quobi::VideoResult result) override {
        quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "VIDEO_DOWNLOAD",
                                            "VideoDownloadListener::onAdsReceived %s ", result.message.c_str());
        controller_.OnVideoLoaded(result.message);
    }
    void onAdsDismissed(quobi::VideoResult result) override { controller_.OnVideoEnded(result.message); }
    void onAdsSkipped(quobi::VideoResult result) override { controller_.OnVideoError(result.message); }
    void onAdsError(quobi::VideoResult result) override { controller_.OnVideoError(result.message); }

private:
    QuestionVideoController& controller_;
};
