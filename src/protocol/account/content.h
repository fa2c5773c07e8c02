#pragma once

#include <string>
#include <vector>

// Files that the server announces for download. Plain records: read on the XMPP thread, then owned by whoever gets them
// on the main thread.

// Something to download before it is needed.
struct ContentInfo {
    std::string url;
    std::string tid;  // its id
    int ttl = 86400;  // seconds for which it may be kept
};

struct ContentDownloadStruct {
    std::vector<ContentInfo> contents;
};

// The pictures and videos of questions to come.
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
    std::string timeToLive;  // in seconds
};
