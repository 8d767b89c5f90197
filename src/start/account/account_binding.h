#pragma once
// What follows when a guest has signed in to an account: its data is looked for, and where there is any, the player chooses.
#include "engine/task.h"
#include "foundation/result_code.h"

struct AccountBinding {
    // Signs in, and when that worked runs `signedIn` and then loads. Nothing goes to the cloud meanwhile.
    static engine::Task<ResultCode> SignInAndLoad(int authMethod, std::function<void()> signedIn);

private:
    static engine::Task<> OnBindingSuccess();
    static void OnFinishSelectConflictData(bool selectLocal);
};

// Tells the player to start the game again, and ends it whatever he answers.
void AskToReopen();
