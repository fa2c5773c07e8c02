#pragma once

#include <string>
#include <vector>

// Lists of files that the game downloads before they are needed. The records are created on the XMPP thread and passed
// to the main thread.

// A file to download before it is needed.
struct ContentInfo {
    std::string url;
    std::string tid;  // ID of the tournament
    int ttl = 86400;  // lifetime of the cached file in seconds
};

struct ContentDownloadStruct {
    std::vector<ContentInfo> contents;
};

// The picture and the video of a future question.
struct QuestionURLInfoStruct {
    std::string questionId;
    std::string url;
    std::string videoUrl;
    std::string type;
};

struct QuestionURLStruct {
    std::vector<QuestionURLInfoStruct> links;
};

// The pictures of a tournament's questions.
struct TournamentImageQuestionsUrlStruct {
    std::vector<std::string> urls;
    std::string timeToLiveSeconds;
};
