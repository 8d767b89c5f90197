#pragma once
// Binds a guest's game to an account. If the account has a game in the cloud already, the player chooses between the two.
#include "engine/task.h"
#include "foundation/result_code.h"

struct AccountBinding {
    // Signs in and, if that has worked, runs `signedIn` and loads the account's data. Nothing is sent to the cloud meanwhile.
    // Before the player's records are loaded it only signs in, as the start of the game then loads them itself.
    static engine::Task<ResultCode> SignInAndLoad(int authMethod, std::function<void()> signedIn);
    // Lets the player choose between the device's game and the cloud's, as soon as he is at the home screen.
    static void LetPlayerChooseSaveOnHomeScreen();

private:
    static engine::Task<> LetPlayerChooseSave();
    static engine::Task<> OnBindingSuccess();  // loads the account's data; if the cloud has another game, the player chooses
    static void OnFinishSelectConflictData(bool selectLocal);  // selectLocal: the player has chosen the device's game, not the cloud's
};

// Tells the player to start the game again, and ends it whatever he answers.
void AskToRestartGame();
