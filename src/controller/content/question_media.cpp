/*
 * Loads the media of questions and reports each finished question to its table. Pictures wait in
 * two queues that downloadNextPicture() empties one request at a time; the callback of a request
 * starts the next one, and a timer steps in after a stall or a network loss. Videos skip the
 * queues and are loaded by QuobiVideoAdsHandler. A picture question is reported when its picture
 * arrives, a video question when both flags of its entry in videoQuestions_ are set. Reports pass
 * through notifyVideoQuestionMediaDownload(), which sends, refuses or postpones them depending on
 * login and table.
 */
#include "controller/content/question_media.h"

#include "controller/role_includes.h"
#include "platform/deployment_config.h"
#include "platform/device/game_helper.h"
#include "platform/text/read_number.h"
#include "platform/web/lifetimes.h"
#include "platform/web/web_manager.h"
#include "protocol/game/question_requests.h"
#include "protocol/spare/content_download_task.h"
#include "sdk/video_download_listener.h"

using quobi::QuobiVideoAdsHandler;

namespace roles {
namespace {

constexpr char kPictureTimer[] = "check of the current picture";
constexpr float kSecondsBetweenChecks = 1;

}  // namespace

QuestionMedia::QuestionMedia(const CommonRoles& commonRoles) : Role(commonRoles) {
    // Drops only pictures that have not started. A running download goes on, and the tournament
    // pictures stay queued.
    table_.SignalTableLeft.connect([this] { tablePictures_.clear(); });
    table_.SignalTableJoined.connect([this] {
        // The member is emptied before the loop, because notifyVideoQuestionMediaDownload() may
        // append to it, which would invalidate the iterators of a loop over the member itself.
        for (const std::string& id : std::exchange(unreportedQuestionIds_, {})) {
            notifyVideoQuestionMediaDownload(table_.currentTableId(), id);
        }
    });
    table_.SignalSeatRequestEnded.connect([this] { unreportedQuestionIds_.clear(); });
}

QuestionMedia::~QuestionMedia() {
    // The handler was given a raw pointer, so the listener must be removed before its unique_ptr
    // frees it.
    if (videoDownloadListener_) QuobiVideoAdsHandler::getInstance()->removeListener(videoDownloadListener_.get());
}

void QuestionMedia::addVideoListener() {
    if (videoDownloadListener_) return;
    // The base class is private, so the conversion to it must happen here. std::make_unique could
    // not convert *this itself.
    QuestionVideoController& controller = *this;
    videoDownloadListener_ = std::make_unique<VideoDownloadListener>(controller);
    QuobiVideoAdsHandler::getInstance()->addListener(videoDownloadListener_.get());
}

void QuestionMedia::onQuestionURLReceieved(const QuestionURLStruct& links) {
    for (const QuestionURLInfoStruct& question : links.links) {
        // Any type other than "video" is treated as a picture. A video question without a video
        // URL is skipped completely, so its picture is not loaded either.
        if (question.type != "video") {
            downloadQuestionImage(question);
        } else if (!question.videoUrl.empty()) {
            downloadQuestionVideo(question);
        }
    }
}

void QuestionMedia::downloadPicture(const QuestionURLInfoStruct& question, std::function<void()> onDownloaded) {
    quobi::QbRequest request = Downloads::makeUrgentRequest(question.url, lifetimes::kHalfHour);
    request.tag = question.questionId;
    request.callback = [](const quobi::QbResponse&) {
        GameHelper::getInstance()->printCrashlyticsLog("GameController::onQuestionURLReceieved");
    };
    tablePictures_.push_back(
        {std::move(request), [onDownloaded = std::move(onDownloaded)](const auto&) { onDownloaded(); }});
    // If a request is running, its callback or the timer will reach the new entry.
    if (!currentRequestId_) downloadNextPicture();
}

// Also continues with the next picture if a picture is already cached, or if its URL is invalid. Without a network, the
// pictures wait, because WebManager would reject all of them.
void QuestionMedia::downloadNextPicture() {
    // Without this reset, the id of the finished or stalled request would keep the loop from
    // running.
    currentRequestId_.reset();
    while (!currentRequestId_ && OwnPlayer::hasNetwork()) {
        // The queue is chosen anew in each pass, so a table picture that arrives later still
        // overtakes the waiting tournament pictures.
        std::deque<WaitingPicture>& queue = tablePictures_.empty() ? tournamentPictures_ : tablePictures_;
        if (queue.empty()) return timers_.stop(kPictureTimer);
        WaitingPicture next = std::move(queue.front());
        queue.pop_front();
        const int id = startDownload(std::move(next));
        // An id of 0 or less means that there is no request to wait for, so the loop takes the
        // next picture.
        if (id > 0) currentRequestId_ = id;
    }
    // Also reached without a network. Then currentRequestId_ is empty, and the timer retries until
    // the network is back.
    timers_.runEvery(kPictureTimer, kSecondsBetweenChecks, [this] { checkCurrentPicture(); });
}

// Continues with the next picture if the current download has stalled. If the current download has not started yet, for
// example because photos of players use all connections, the next picture waits, too. Otherwise the next picture would
// be downloaded first, because the latest urgent request has precedence.
void QuestionMedia::checkCurrentPicture() {
    if (!currentRequestId_ || quobi::WebManager::getInstance()->isStalled(*currentRequestId_)) downloadNextPicture();
}

int QuestionMedia::startDownload(WaitingPicture picture) {
    quobi::QbRequest& request = picture.request;
    request.callback = [this, onResponse = std::move(request.callback)](const quobi::QbResponse& response) {
        onResponse(response);
        // The late response of a stalled request has an id that is no longer current, so it does
        // not start a second download in parallel. An empty currentRequestId_ equals no id, so a
        // callback that runs before startDownload() returns does not re-enter the loop.
        if (currentRequestId_ == response.requestId) downloadNextPicture();
    };
    return picture.onPicture ? downloads_.downloadPicture(std::move(request), std::move(picture.onPicture))
                             : downloads_.getWebPage(std::move(request));
}

void QuestionMedia::downloadQuestionImage(const QuestionURLInfoStruct& question) {
    // Captures the table of the request time, so that a picture that arrives after a change of
    // tables is not reported to the new table.
    downloadPicture(question, [this, table = table_.currentTableId(), id = question.questionId] {
        notifyVideoQuestionMediaDownload(table, id);
        quobi::Log::getInstance()->writeLog(quobi::Log::Error, "GameController", " MEDIA DOWNLOADED FOR : %s ",
                                            id.c_str());
    });
}

void QuestionMedia::downloadQuestionVideo(const QuestionURLInfoStruct& question) {
    const std::string& videoUrl = question.videoUrl;
    // Replaces an older entry with the same video URL, so notifyServer and imageStatus start as
    // false and the new question gets its own report. If the video is already loaded, just the
    // picture is missing.
    videoQuestions_[videoUrl] = {.videoUrl = videoUrl,
                                 .imageUrl = question.url,
                                 .questionId = question.questionId,
                                 .tableId = table_.currentTableId(),
                                 .videoStatus = QuobiVideoAdsHandler::getInstance()->isAdLoaded(videoUrl)};
    // Comes before loadAd(), so that the listener cannot miss the end of the loading.
    addVideoListener();
    QuobiVideoAdsHandler::getInstance()->loadAd(videoUrl);
    downloadPicture(question,
                    [this, videoUrl] { markMediaDownloaded(videoUrl, &YarvelVideoQuestionStruct::imageStatus); });
}

void QuestionMedia::OnVideoLoaded(const std::string& videoUrl) {
    markMediaDownloaded(videoUrl, &YarvelVideoQuestionStruct::videoStatus);
}

// The two media may arrive in either order. If the picture comes first, imageStatus is true but
// the question is not ready; the video then sets the second flag and triggers the report.
void QuestionMedia::markMediaDownloaded(const std::string& videoUrl, bool YarvelVideoQuestionStruct::*statusField) {
    const auto found = videoQuestions_.find(videoUrl);
    // The entry is gone if removeAllVideosFromMap() was called during the download.
    if (found == videoQuestions_.end()) return;
    YarvelVideoQuestionStruct& question = found->second;
    question.*statusField = true;
    question.isreadyToPlayStatus = question.imageStatus && question.videoStatus;
    if (question.isreadyToPlayStatus && !question.notifyServer) {
        // Stays false after a refused report, so a later event for the same video tries again.
        question.notifyServer = notifyVideoQuestionMediaDownload(question.tableId, question.questionId);
    }
}

bool QuestionMedia::notifyVideoQuestionMediaDownload(const std::string& tableId, const std::string& questionId) {
    if (!me_.isLoggedIn()) return false;
    if (tableId.empty() && !table_.currentGame()) {
        // A postponed id counts as notified, because the handler of SignalTableJoined reports it
        // later. Returning false could lead to a second report.
        unreportedQuestionIds_.push_back(questionId);
        return true;
    }
    if (!tableId.empty() && !table_.isCurrentTable(tableId)) return false;
    notifyMediaDownload(table_.currentTableId(), questionId);
    return true;
}

void QuestionMedia::notifyMediaDownload(const std::string& tableId, const std::string& questionId) {
    request<game_tasks::MediaDownloadNotifierTask>([=](auto& task) {
        // Prevents a missing reply from ending the login. The game does not need this reply.
        task.keeps_login_without_reply = true;
        task.MediaDownloadNotifier(buzz::Jid(tableId), questionId);
    });
}

const YarvelVideoQuestionStruct* QuestionMedia::getVideoQuestionStauts(const std::string& videoUrl) const {
    const auto found = videoQuestions_.find(videoUrl);
    // The pointer is valid until the entry is erased, because std::map does not move its elements.
    return found == videoQuestions_.end() ? nullptr : &found->second;
}

bool QuestionMedia::findVideoInMapAndStauts(const std::string& videoUrl) const {
    const YarvelVideoQuestionStruct* question = getVideoQuestionStauts(videoUrl);
    return question && question->isreadyToPlayStatus;
}

void QuestionMedia::preDownloadTournamentQuestionImages(const TournamentImageQuestionsUrlStruct& links) {
    const int maxAge = std::max(0, quobi::readNumber(links.timeToLiveSeconds));
    for (const std::string& url : links.urls) {
        quobi::QbRequest request = Downloads::makeUrgentRequest(url, maxAge);
        // startDownload() wraps this callback and calls it without a check, so it must not be left
        // unset.
        request.callback = [](const quobi::QbResponse&) {};
        tournamentPictures_.push_back({std::move(request), nullptr});
    }
    if (!currentRequestId_) downloadNextPicture();
}

void QuestionMedia::notifyMediaDownloadForID(const std::string& url, const std::string& id) {
    const buzz::Jid webService(quobi::deploymentConfig().serviceDomain("web"));
    request<game_tasks::ContentDownloadNotifierTask>([=](auto& task) { task.notifyDownload(webService, url, id); });
}

}  // namespace roles
