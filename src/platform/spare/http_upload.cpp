#include "engine/core/main_thread.h"
#include "platform/web/qb_http_client.h"
#include "platform/web/web_manager.h"

namespace quobi {

void WebManager::uploadData(QbRequest request) {
    if (!request.url.empty() && mayUseNetwork()) return QbHttpClient::getInstance()->upload(std::move(request));
    if (!request.uploadCallback) return;
    QbResponse response;
    response.error = true;
    response.errorText = "Either url is empty or network not available or app is in background";
    request.uploadCallback(response);
}

void QbHttpClient::upload(QbRequest request) { enqueue(std::move(request), true, false); }

void QbCurlDownloader::uploadData(std::shared_ptr<QbCurlDownloader> uploader) {
    std::string ignored;
    const std::string form = getPostData(uploader->request_.postParams);
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle(curl_easy_init(), &curl_easy_cleanup);
    curl_easy_setopt(handle.get(), CURLOPT_POSTFIELDS, form.c_str());
    curl_easy_setopt(handle.get(), CURLOPT_WRITEFUNCTION, &write_data);
    curl_easy_setopt(handle.get(), CURLOPT_WRITEDATA, &ignored);
    auto response = uploader->perform(handle.get());
    engine::performOnMainThread([uploader = std::move(uploader), response = std::move(response)] {
        if (uploader->request_.uploadCallback) uploader->request_.uploadCallback(response);
    });
}

std::string QbCurlDownloader::getPostData(const std::map<std::string, std::string>& params) {
    std::string form;
    for (const auto& [key, value] : params) form += key + "=" + value + "&";
    return form;
}

}  // namespace quobi
