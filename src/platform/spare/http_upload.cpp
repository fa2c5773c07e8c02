#include <cstdio>

#include "engine/core/main_thread.h"
#include "engine/device/safe_transfer.h"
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

void QbHttpClient::upload(QbRequest request) { enqueue(std::move(request), true); }

void QbCurlDownloader::uploadData(std::shared_ptr<QbCurlDownloader> uploader) {
    QbResponse response = uploader->upload();
    dispatchUploadCallback(std::move(uploader), std::move(response));
}

void QbCurlDownloader::uploadData(const std::string& url, const std::map<std::string, std::string>& params) {
    const QbResponse response = QbCurlDownloader({.url = url, .postParams = params}).upload();
    if (response.error) std::fprintf(stderr, "curl_easy_perform() failed: %s\n", response.errorText.c_str());
}

QbResponse QbCurlDownloader::upload() {
    std::string ignored;
    const std::string form = getPostData(request_.postParams);
    engine::SafeTransfer transfer(address());
    curl_easy_setopt(transfer.handle(), CURLOPT_POSTFIELDS, form.c_str());
    return perform(transfer, ignored);
}

void QbCurlDownloader::dispatchUploadCallback(std::shared_ptr<QbCurlDownloader> uploader, QbResponse response) {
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
