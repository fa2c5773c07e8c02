#include "protocol/account/content_pushes.h"

using buzz::XmlElement;

namespace game_tasks {

ContentDownloadStruct ContentDownloadListenerTask::ExtractFromPacket(const XmlElement& iq) {
    ContentDownloadStruct download;
    for (const XmlElement& data : QueryElement(iq).ChildrenNamed("data")) {
        if (!data.FirstNamed("url") || !data.FirstNamed("tid") || !data.FirstNamed("ttl")) continue;
        download.contents.push_back({
            .url = data.TextNamed("url"),
            .tid = data.TextNamed("tid"),
            .ttl = buzz::NumberNamed(data, "ttl"),
        });
    }
    return download;
}

QuestionURLStruct QuestionURLListenerTask::ExtractFromPacket(const XmlElement& iq) {
    QuestionURLStruct urls;
    for (const XmlElement& link : QueryElement(iq).ChildrenNamed("questionlink")) {
        if (!link.FirstNamed("questionid") || !link.FirstNamed("url")) continue;
        urls.links.push_back({
            .questionId = link.TextNamed("questionid"),
            .url = link.TextNamed("url"),
            .videoUrl = link.TextNamed("video_url"),
            .type = link.TextNamed("type"),
        });
    }
    return urls;
}

TournamentImageQuestionsUrlStruct TournamentImageQuestionsUrlsPrefetchTask::ExtractFromPacket(const XmlElement& iq) {
    TournamentImageQuestionsUrlStruct images{.timeToLiveSeconds = QueryElement(iq).TextNamed("timetolieve")};
    for (const XmlElement& entry : QueryElement(iq).ChildrenNamed("urlList")) {
        if (const XmlElement* const url = entry.FirstNamed("url")) images.urls.push_back(url->BodyText());
    }
    return images;
}

}  // namespace game_tasks
