#pragma once
// Makes the local versions of those interfaces of outside.h whose classes no other file needs.
#include "outside/outside.h"

namespace outside {

std::unique_ptr<CloudDocuments> MakeLocalCloud();  // cloud.sqlite
std::unique_ptr<SignIn> MakeLocalAccounts();       // accounts.json

}  // namespace outside
