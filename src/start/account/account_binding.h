#pragma once
// What follows when a guest has signed in to an account: its data is looked for, and where there is any, the player chooses.
#include "engine/task.h"
#include "foundation/result_code.h"

struct AccountBinding {
    // Signs in, and when that worked runs `signedIn` and then loads. Nothing goes to the cloud meanwhile.
    // During the start it only signs in: the start loads.
    static engine::Task<ResultCode> SignInAndLoad(int authMethod, std::function<void()> signedIn);
    // The player chooses between the device's game and the cloud's while he plays.
    static void ChooseCopyInTurn();

private:
    static engine::Task<> ChooseCopy();
    static engine::Task<> OnBindingSuccess();
    static void OnFinishSelectConflictData(bool selectLocal);
};

// Tells the player to start the game again, and ends it whatever he answers.
void AskToReopen();
