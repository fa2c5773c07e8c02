#include <cstdio>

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

void QbHttpClient::upload(QbRequest request) { std::make_shared<QbCurlDownloader>(std::move(request))->uploadData(); }

void QbCurlDownloader::uploadData() {
    const auto prepare = [this](CURL* handle) {
        watchProgress(handle);
        setForm(handle);
    };
    engine::runTransfer({shared_from_this(), &transfer_}, engine::Need::Awaited, prepare,
                        [this](CURLcode result) { dispatchUploadCallback(result); });
}

void QbCurlDownloader::uploadData(const std::string& url, const std::map<std::string, std::string>& params) {
    QbCurlDownloader uploader({.url = url, .postParams = params});
    uploader.transfer_.open();
    CURL* const handle = uploader.transfer_.handle();
    uploader.setForm(handle);
    const CURLcode result = uploader.transfer_.outcome(curl_easy_perform(handle));
    if (result != CURLE_OK) std::fprintf(stderr, "curl_easy_perform() failed: %s\n", curl_easy_strerror(result));
}

void QbCurlDownloader::setForm(CURL* handle) const {
    curl_easy_setopt(handle, CURLOPT_COPYPOSTFIELDS, getPostData(request_.postParams).c_str());
}

void QbCurlDownloader::dispatchUploadCallback(CURLcode result) {
    if (request_.uploadCallback) request_.uploadCallback(responseTo(result));
}

std::string QbCurlDownloader::getPostData(const std::map<std::string, std::string>& params) {
    std::string form;
    for (const auto& [key, value] : params) form += key + "=" + value + "&";
    return form;
}

}  // namespace quobi
