/*
 * Sends nothing: httpGet() returns 0 without calling its function, and cancelHttp() does nothing.
 */
#include "engine/http.h"

namespace engine {

HttpRequestId httpGet(std::string, std::function<void(const HttpResponse&)>) { return 0; }
void cancelHttp(HttpRequestId) {}

}  // namespace engine
