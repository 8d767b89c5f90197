#pragma once
// The gift codes of a machine without a server for them. It sees only what a real one would: a header, a form and its hash. Its codes
// come with the game and from gift_codes.txt in its folder; who has used what stands in cloud.sqlite.
#include "engine/http.h"

namespace outside {

engine::HttpReply AnswerGiftCode(const engine::HttpRequest& request);

}  // namespace outside
