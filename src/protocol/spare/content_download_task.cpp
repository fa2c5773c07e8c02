/*
 * Reads the URL from the reply in the same way after success and failure.
 */
#include "protocol/spare/content_download_task.h"

namespace game_tasks {

ContentInfo ContentDownloadNotifierTask::ExtractFromPacket(bool, const buzz::XmlElement& iq) {
    return {.url = QueryElement(iq).TextNamed("url")};
}

}  // namespace game_tasks
