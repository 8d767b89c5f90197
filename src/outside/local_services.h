#pragma once
// Makes the local versions of those interfaces of outside.h whose classes no other file needs.
#include "outside/outside.h"

namespace outside {

std::unique_ptr<CloudDocuments> MakeLocalCloud();  // keeps its documents in cloud.sqlite
std::unique_ptr<SignIn> MakeLocalAccounts();       // keeps its accounts in accounts.json

}  // namespace outside
