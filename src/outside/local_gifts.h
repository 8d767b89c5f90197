#pragma once
// Stands in for the server of the gift codes, and answers the same requests: a header, a form and its hash. The codes stand in
// assets/cloud/gift_codes.txt and in gift_codes.txt in the folder Options::cloud. cloud.sqlite has which player has used which.
#include "engine/http.h"

namespace outside {

// Checks or claims the code in the request, and returns what the server would answer.
engine::HttpReply AnswerGiftCode(const engine::HttpRequest& request);

}  // namespace outside
