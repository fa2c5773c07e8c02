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
    setForm();
    engine::runTransfer({shared_from_this(), &transfer_}, engine::Need::Awaited,
                        [this](CURLcode result) { dispatchUploadCallback(result); });
}

void QbCurlDownloader::uploadData(const std::string& url, const std::map<std::string, std::string>& params) {
    QbCurlDownloader uploader({.url = url, .postParams = params});
    uploader.setForm();
    const CURLcode result = uploader.transfer_.outcome(curl_easy_perform(uploader.transfer_.handle()));
    if (result != CURLE_OK) std::fprintf(stderr, "curl_easy_perform() failed: %s\n", curl_easy_strerror(result));
}

void QbCurlDownloader::setForm() {
    curl_easy_setopt(transfer_.handle(), CURLOPT_COPYPOSTFIELDS, getPostData(request_.postParams).c_str());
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
