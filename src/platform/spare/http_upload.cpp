#include <cstdio>

#include "platform/web/qb_http_client.h"
#include "platform/web/web_manager.h"

namespace quobi {

void WebManager::uploadData(QbRequest request) {
    if (!request.url.empty() && canUseNetwork()) return QbHttpClient::getInstance()->upload(std::move(request));
    if (!request.uploadCallback) return;
    QbResponse response;
    response.error = true;
    response.errorText = "Either url is empty or network not available or app is in background";
    request.uploadCallback(response);
}

void QbHttpClient::upload(QbRequest request) { std::make_shared<QbCurlDownloader>(std::move(request))->uploadData(); }

void QbCurlDownloader::uploadData() {
    const auto configure = [this](CURL* handle) {
        enableProgressCallback(handle);
        setPostFields(handle);
    };
    engine::runTransfer({shared_from_this(), &transfer_}, engine::TransferPriority::Urgent, configure,
                        [this](CURLcode result) { dispatchUploadCallback(result); });
}

void QbCurlDownloader::uploadData(const std::string& url, const std::map<std::string, std::string>& params) {
    QbCurlDownloader uploader({.url = url, .postParams = params});
    uploader.transfer_.open();
    CURL* const handle = uploader.transfer_.handle();
    uploader.setPostFields(handle);
    const CURLcode result = uploader.transfer_.finalResult(curl_easy_perform(handle));
    if (result != CURLE_OK) std::fprintf(stderr, "curl_easy_perform() failed: %s\n", curl_easy_strerror(result));
}

void QbCurlDownloader::setPostFields(CURL* handle) const {
    curl_easy_setopt(handle, CURLOPT_COPYPOSTFIELDS, getPostData(request_.postParams).c_str());
}

void QbCurlDownloader::dispatchUploadCallback(CURLcode result) {
    if (request_.uploadCallback) request_.uploadCallback(makeResponse(result));
}

std::string QbCurlDownloader::getPostData(const std::map<std::string, std::string>& params) {
    std::string form;
    for (const auto& [key, value] : params) form += key + "=" + value + "&";
    return form;
}

}  // namespace quobi
