#pragma once
// Requests to web services. Answers arrive between frames, never inside the call.
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/task.h"

namespace engine {

struct HttpRequest {
    std::string method = "GET";
    std::string url;
    std::vector<std::pair<std::string, std::string>> headers;
    std::vector<std::pair<std::string, std::string>> form;  // sent as a form body when there are any
    std::string body;
};

struct HttpReply {
    int status = 0;  // 0: no reply
    std::string body;
    std::string error;  // why there is no reply
    bool IsSuccess() const { return status >= 200 && status < 300; }
};

// Sends all HTTP requests of the game. Its time-outs hold for each request.
class Http {
public:
    Http();
    ~Http();
    void SetTimeouts(double requestSeconds, double connectSeconds);
    Task<HttpReply> Send(HttpRequest request, Life& life);
    // A function that answers requests in place of a real server, without the network and one frame later: for src/outside and tests.
    using Server = std::function<HttpReply(const HttpRequest&)>;
    void SetServer(std::string host, Server server);  // from now on `server` answers all requests to `host`
    void Update();                                    // called once a frame: sends what waits, and hands over the replies that have arrived

private:
    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace engine
