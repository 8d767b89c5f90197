#include "social/giftcode/gift_code_client.h"

#include "engine/http.h"
#include "foundation/hash_service.h"
#include "foundation/log_helper.h"
#include "outside/outside.h"

namespace GiftCodeClient {

// The code in capitals and without blanks around it, as the server hashes it. Only ASCII letters change, whatever the device's language is.
static std::string Normalised(const std::string& code) {
    const size_t from = code.find_first_not_of(" \t\r\n"), to = code.find_last_not_of(" \t\r\n");
    std::string text = from == code.npos ? "" : code.substr(from, to - from + 1);
    for (char& c : text)
        if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
    return text;
}

GiftCodeOutbound::GiftCodeOutbound(AuthProvider provider, std::string token)
    : Provider(provider), Token(std::move(token)), CreateTime(engine::Game::Current().GetDevice().UtcNow().UnixSeconds()) {}

std::string GiftCodeOutbound::GetSignature(int gameId) {
    Code = Normalised(Code);
    return fmt::format("{}{}{}{}{}", static_cast<int>(Provider), Token, Code, gameId, CreateTime);
}

std::string GiftCodeOutbound::CreateHash(const std::string& secret, int gameId) {
    return HashService().Hash(GetSignature(gameId) + secret);
}

GiftCodeService::GiftCodeService(GiftCodeOption option) : _option(std::move(option)) {
    checkUri = fmt::format("http://{}:{}/{}", _option.Host, _option.Port, Route::CHECK_ROUTE);
    claimUri = fmt::format("http://{}:{}/{}", _option.Host, _option.Port, Route::CLAIM_ROUTE);
}

engine::Task<> GiftCodeService::Send(std::string uri, GiftCodeOutbound outbound, Callback callback) {
    engine::Life& life = engine::Game::Current().Forever();
    const bool isCheck = uri == checkUri;  // read now: this service may be gone when the answer comes
    if (!outbound.IsValid()) {
        co_await engine::NextFrame(life);
        co_return callback(static_cast<int>(LogicCode::INVALID_INPUT_DATA), {});
    }
    engine::HttpRequest request{.method = "POST", .url = uri, .headers = {{"api_version", std::to_string(_option.ApiVersion)}}};
    request.form = {{"auth_provider", std::to_string(static_cast<int>(outbound.Provider))}, {"auth_token", outbound.Token},
        {"code", outbound.Code}, {"game_id", std::to_string(_option.GameId)}, {"create_time", std::to_string(outbound.CreateTime)}};
    request.form.emplace_back("hash", outbound.CreateHash(_option.SecretKey, _option.GameId));
    const engine::HttpReply reply = co_await outside::Outside::Get().http->Send(std::move(request), life);
    engine::Value body;
    std::string problem = reply.error;
    if (reply.status == 0) co_return callback(static_cast<int>(LogicCode::FAIL), {});
    const bool isError = reply.status >= 400;  // the page of an error may be JSON, too; only the gift server's own answer has a code
    const bool isReadable = engine::ParseJson(reply.body, body, &problem) && body.IsMap() &&
                            (body["code"].IsInt() || (body["code"].IsNull() && !isError)) && !body["data"].IsMap() &&
                            !body["data"].IsList();
    const int code = static_cast<int>(body["code"].AsInt());
    const bool hasNoRoute = reply.status == 404 || reply.status == 405 || reply.status == 501;
    if (isCheck && hasNoRoute && (!isReadable || engine::EnumName(static_cast<LogicCode>(code)).empty()))
        co_return callback(static_cast<int>(LogicCode::FEATURE_NOT_IMPLEMENTED), {});  // this server cannot say beforehand what a code pays
    if (!isReadable) {
        LogHelper::LogWarning("the gift server's answer cannot be read: " + problem);
        co_return callback(static_cast<int>(LogicCode::FAIL), {});
    }
    const engine::Value& data = body["data"];
    callback(code, code != 0 ? "" : data.IsText() ? data.AsText() : data.IsNull() ? "" : engine::WriteJson(data));
}

}  // namespace GiftCodeClient
