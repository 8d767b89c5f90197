#include "engine/http.h"

#include <curl/curl.h>

#include <map>
#include <memory>

#include "engine/log.h"

namespace engine {

struct Http::Data {
    struct RunningRequest {
        CURL* easy = nullptr;
        curl_slist* headers = nullptr;
        std::string form, body, reply;
        char error[CURL_ERROR_SIZE]{};
        Completion<HttpReply>* answer = nullptr;
    };
    CURLM* multi = nullptr;
    double requestTimeout = 10, connectTimeout = 10;  // in seconds
    std::map<CURL*, std::unique_ptr<RunningRequest>> running;
    std::map<std::string, Server> servers;  // by host: servers inside the game that answer in place of the network

    void Drop(CURL* easy) {
        const auto it = running.find(easy);
        if (it == running.end()) return;
        curl_multi_remove_handle(multi, easy);
        curl_slist_free_all(it->second->headers);
        curl_easy_cleanup(easy);
        running.erase(it);
    }
};

Http::Http() : _data(std::make_unique<Data>()) {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (ready == CURLE_OK) _data->multi = curl_multi_init();
}

Http::~Http() {
    while (!_data->running.empty()) _data->Drop(_data->running.begin()->first);
    if (_data->multi) curl_multi_cleanup(_data->multi);
}

void Http::SetTimeouts(double requestSeconds, double connectSeconds) {
    _data->requestTimeout = requestSeconds;
    _data->connectTimeout = connectSeconds;
}

static size_t Receive(char* data, size_t size, size_t count, void* to) {
    auto& reply = *static_cast<std::string*>(to);
    if (reply.size() + size * count > 16 << 20) return 0;  // nothing the game asks for is that long
    reply.append(data, size * count);
    return size * count;
}

static std::string UrlEncode(CURL* easy, const std::string& text) {
    char* encoded = curl_easy_escape(easy, text.data(), static_cast<int>(text.size()));
    std::string result = encoded ? encoded : "";
    curl_free(encoded);
    return result;
}

void Http::SetServer(std::string host, Server server) { _data->servers[std::move(host)] = std::move(server); }

// "http://time.local:80/location/get" is for the host "time.local".
static std::string HostOf(const std::string& url) {
    const size_t scheme = url.find("://");
    if (scheme == url.npos) return {};
    const size_t end = url.find_first_of(":/?#", scheme + 3);
    return url.substr(scheme + 3, end == url.npos ? end : end - scheme - 3);
}

Task<HttpReply> Http::Send(HttpRequest request, Life& life) {
    if (const auto local = _data->servers.find(HostOf(request.url)); local != _data->servers.end()) {
        const Server server = local->second;
        co_await NextFrame(life);
        co_return server(request);
    }
    CURL* easy = _data->multi ? curl_easy_init() : nullptr;
    if (!easy) co_return HttpReply{0, {}, "the network cannot be used"};
    auto owned = std::make_unique<Data::RunningRequest>();
    Data::RunningRequest& r = *owned;
    _data->running[easy] = std::move(owned);
    struct Drop {
        Data& data;
        CURL* easy;
        ~Drop() { data.Drop(easy); }
    } drop{*_data, easy};

    r.easy = easy;
    for (const auto& [name, value] : request.headers) {
        if ((name + value).find_first_of("\r\n") != std::string::npos) co_return HttpReply{0, {}, "a header holds a line break"};
        r.headers = curl_slist_append(r.headers, (name + ": " + value).c_str());
    }
    for (const auto& [name, value] : request.form)
        r.form += (r.form.empty() ? "" : "&") + UrlEncode(easy, name) + "=" + UrlEncode(easy, value);
    r.body = request.form.empty() ? std::move(request.body) : r.form;
    curl_easy_setopt(easy, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, r.headers);
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_FORBID_REUSE, 1L);
    curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, static_cast<long>(_data->requestTimeout * 1000));
    curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(_data->connectTimeout * 1000));
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &Receive);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, &r.reply);
    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, r.error);
    if (request.method != "GET") {
        curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, request.method.c_str());
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE, static_cast<long>(r.body.size()));
        curl_easy_setopt(easy, CURLOPT_POSTFIELDS, r.body.c_str());
    }
    Completion<HttpReply> answer;
    r.answer = &answer;
    curl_multi_add_handle(_data->multi, easy);
    co_return co_await answer.Wait(life);
}

void Http::Update() {
    if (_data->running.empty()) return;
    int left = 0;
    curl_multi_perform(_data->multi, &left);
    while (CURLMsg* message = curl_multi_info_read(_data->multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        const auto it = _data->running.find(message->easy_handle);
        if (it == _data->running.end()) continue;
        Data::RunningRequest& r = *it->second;
        HttpReply reply;
        if (message->data.result == CURLE_OK) {
            long status = 0;
            curl_easy_getinfo(r.easy, CURLINFO_RESPONSE_CODE, &status);
            reply.status = static_cast<int>(status);
            reply.body = std::move(r.reply);
        } else {
            reply.error = r.error[0] ? r.error : curl_easy_strerror(message->data.result);
        }
        if (r.answer) std::exchange(r.answer, nullptr)->Set(std::move(reply));  // resumes Send(), which removes the request
    }
}

}  // namespace engine
