#pragma once

#include <string>
#include <vector>

// Lists of files that the game downloads before they are needed. Records from the server are created on the XMPP thread
// and passed to the main thread.

// The content of a tournament.
struct ContentInfo {
    std::string url;  // URL of the file that describes the content
    std::string tid;  // ID of the tournament
    int ttl = 86400;  // lifetime of the content in seconds; unused so far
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
