#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "controller/role.h"
#include "sdk/video_controller.h"

struct QuestionURLInfoStruct;
struct QuestionURLStruct;
struct TournamentImageQuestionsUrlStruct;
class VideoDownloadListener;

struct YarvelVideoQuestionStruct {
    std::string videoUrl;
    std::string imageUrl;
    std::string questionId;
    std::string tableId;        // "" if the question's URLs have arrived before the table's description
    bool notifyServer = false;  // whether the table has been notified that the media are downloaded
    bool imageStatus = false;
    bool videoStatus = false;
    bool isreadyToPlayStatus = false;
};

namespace roles {

// Downloads the pictures and videos of the next questions. Notifies the table when the media of a question have been
// downloaded, but not about the pictures of a TournamentImageQuestionsUrlStruct.
//
// The pictures are downloaded one at a time, in the order of the questions. If they shared a slow connection, even the
// first question would get its picture too late. The requests are urgent, so that they do not wait for large prefetches
// such as the archives of tournaments. A download that makes no progress does not delay the next picture.
class QuestionMedia : private Role, private QuestionVideoController {
public:
    explicit QuestionMedia(const CommonRoles& commonRoles);
    ~QuestionMedia();

    bool findVideoInMapAndStauts(const std::string& videoUrl) const;  // whether the video can be played
    // Returns the download status of a question with this video, or null if there is no such question.
    const YarvelVideoQuestionStruct* getVideoQuestionStauts(const std::string& videoUrl) const;
    void removeAllVideosFromMap() { videoQuestions_.clear(); }

private:
    friend class SessionRelay;  // calls the private event handlers
    void onQuestionURLReceieved(const QuestionURLStruct& links);
    void preDownloadTournamentQuestionImages(const TournamentImageQuestionsUrlStruct& links);

    void OnVideoLoaded(const std::string& videoUrl) override;
    void OnVideoEnded(const std::string&) override {}
    void OnVideoError(const std::string&) override {}

    struct WaitingPicture {
        quobi::QbRequest request;
        Downloads::OnPicture onPicture;  // If it is null, the file is only saved in the cache.
    };

    void addVideoListener();
    void downloadPicture(const QuestionURLInfoStruct& question, std::function<void()> onDownloaded);
    void downloadNextPicture();
    int startDownload(WaitingPicture picture);  // returns the same value as WebManager::getWebPage
    void checkCurrentPicture();
    void downloadQuestionImage(const QuestionURLInfoStruct& question);
    void downloadQuestionVideo(const QuestionURLInfoStruct& question);
    void markMediaDownloaded(const std::string& videoUrl, bool YarvelVideoQuestionStruct::*statusField);
    // Returns false if the table cannot be notified, because the player has left it or is not logged in. If `tableId`
    // is empty, notifies the current table, or the next one if there is none.
    bool notifyVideoQuestionMediaDownload(const std::string& tableId, const std::string& questionId);
    void notifyMediaDownload(const std::string& tableId, const std::string& questionId);

    // The pictures that are downloaded next. Those of the current table come first. The pictures of a
    // TournamentImageQuestionsUrlStruct are still needed after the player has left the table.
    std::deque<WaitingPicture> tablePictures_, tournamentPictures_;
    std::optional<int> currentRequestId_;  // of the picture for which the others wait
    std::map<std::string, YarvelVideoQuestionStruct> videoQuestions_;
    // The questions whose media were downloaded before the description of their table has arrived.
    std::vector<std::string> unreportedQuestionIds_;
    std::unique_ptr<VideoDownloadListener> videoDownloadListener_;

public:  // The rest of this class is unused so far, but kept for later features.
    void deleteVideoFromMap(const std::string& videoUrl) { videoQuestions_.erase(videoUrl); }
    void notifyMediaDownloadForID(const std::string& url, const std::string& id);
};

}  // namespace roles
