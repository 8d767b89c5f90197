#pragma once
// The local versions of what outside.h promises, where nobody needs to know more of them.
#include "outside/outside.h"

namespace outside {

std::unique_ptr<CloudDocuments> MakeLocalCloud();  // cloud.sqlite
std::unique_ptr<SignIn> MakeLocalAccounts();       // accounts.json

}  // namespace outside
