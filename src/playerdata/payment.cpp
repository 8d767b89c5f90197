#include "playerdata/payment.h"

#include "outside/outside.h"

Receipt Payment::ToReceipt() const {
    Receipt receipt = *this;
    if (receipt.Number.empty()) receipt.Number = outside::MakeUnguessableText(20, "abcdefghijklmnopqrstuvwxyz0123456789");
    if (!receipt.At.IsSet()) receipt.At = TimeService::CurrentTime();
    return receipt;
}
