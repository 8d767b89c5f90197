#include "playerdata/bought_time.h"

#include <algorithm>

#include "foundation/questions.h"
#include "playerdata/lasting_purchases.h"
#include "playerdata/player_auth_service.h"

// A length between 0 and 100 years, so that a damaged record neither overflows nor lasts for ever.
static int64_t ClampSeconds(int64_t seconds) {
    return std::clamp<int64_t>(seconds, 0, int64_t{100} * 366 * TimeConstant::SECONDS_OF_ONE_DAY);
}
static Duration ToDuration(int64_t seconds) { return {ClampSeconds(seconds) * Duration::kTicksPerSecond}; }

// Whether the clock shows again what it had shown before it went back. That may have been another device's clock, which can differ by some
// minutes.
static bool HasReachedAgain(DateTime before, DateTime clock) { return before <= clock + Duration::FromHours(2); }

// Begin and length of the last stretch of purchases that has no gap.
static std::pair<DateTime, int64_t> FindLastPeriodWithoutGap(const std::vector<TimePurchase>& purchases) {
    DateTime begin;
    int64_t seconds = 0;
    for (const TimePurchase& one : purchases) {
        if (one.At > begin + ToDuration(seconds)) begin = one.At, seconds = 0;
        seconds = ClampSeconds(seconds + ClampSeconds(one.Seconds));
    }
    return {begin, seconds};
}

void BoughtTime::SortPurchases() {
    std::ranges::stable_sort(purchases, {}, &TimePurchase::At);
    std::tie(begin, seconds) = FindLastPeriodWithoutGap(purchases);
}

// Takes over a save of an older version, which changes only `begin` and `seconds`: if they do not fit the purchases, one purchase with these
// two values replaces all.
void BoughtTime::ReadOlderSave() {
    if (seconds > 0 && FindLastPeriodWithoutGap(purchases) != std::pair(begin, seconds)) purchases = {{{{}, begin}, seconds}};
    if (doubt.BoughtBehind.IsSet() && !purchases.empty()) purchases.back().Behind = std::exchange(doubt.BoughtBehind, {});
}

// The seconds of paid time that are left. A purchase with a date in the future counts from the moment at which that was noticed.
int64_t BoughtTime::Left() {
    ReadOlderSave();
    const DateTime now = TimeService::CurrentTime(), found = doubt.FoundAhead.IsSet() ? std::min(doubt.FoundAhead, now) : now;
    DateTime end;
    for (const TimePurchase& one : purchases)
        end = std::max(end, IsAhead(one.At, now) ? found : std::min(one.At, now)) + ToDuration(one.Seconds);
    return ClampSeconds((end - now).ticks / Duration::kTicksPerSecond);
}

// What the clock had shown before it went back by more than a day. Unset if it never did, and as soon as it is within a
// day of that time again.
static DateTime LatestTimeIfClockIsBehind() {
    const auto player = PlayerSaveLoadService::AuthCollection().GetSnapshot();
    if (!player) return {};
    player->UpdateLatestTime();
    return IsAhead(player->LatestTime, TimeService::CurrentTime()) ? player->LatestTime : DateTime();
}

void BoughtTime::Add(int64_t more, const Payment& payment) {
    CheckClock();
    purchases.push_back({payment.ToReceipt(), more, LatestTimeIfClockIsBehind()});
    SortPurchases();
    doubt.LastSeen = TimeService::CurrentTime();
}

bool BoughtTime::Join(BoughtTime other) {
    CheckClock();
    other.CheckClock();
    if (AddMissing(purchases, other.purchases).empty()) return false;
    if (!doubt.FoundAhead.IsSet()) doubt = other.doubt;
    doubt.LastSeen = TimeService::CurrentTime();
    SortPurchases();
    return true;
}

// The clock counts as corrected if it shows more time between the last call and this one than between the purchase and the last call.
// For a purchase dated in the future, the moment at which that was noticed (ClockDoubt::FoundAhead) counts in place of the purchase's.
bool BoughtTime::CheckClock() {
    ReadOlderSave();
    const DateTime now = TimeService::CurrentTime(), seen = doubt.LastSeen.IsSet() ? doubt.LastSeen : now, found = doubt.FoundAhead;
    const auto isPutRight = [&](DateTime since) { return now - seen > seen - since; };
    const bool hasLeaptFar = now - seen > Duration::FromDays(7);
    bool hasMoved = false, isAhead = false, isInDoubt = false;
    const auto move = [&hasMoved](TimePurchase& one, DateTime to) {
        one.At = to;
        Asked().setPaymentTime(one.Number, to);
        hasMoved = true;
    };
    for (TimePurchase& one : purchases) {
        const bool wasAhead = IsAhead(one.At, seen), isStillAhead = IsAhead(one.At, now);
        if (found.IsSet() && wasAhead && !isStillAhead && !isPutRight(found)) {  // the clock was ahead when the player paid
            move(one, found);
            // If the clock was right at the payment and is behind now, it is right again once it shows this time.
            one.Behind = doubt.FoundBehind;
        }
        // The clock has gone back to before this purchase while another one was already dated in the future. `found` belongs to that
        // other purchase, so the time that was bought with this one begins now.
        if (found.IsSet() && isStillAhead && !wasAhead) {
            if (IsAhead(seen, now)) one.Behind = seen;
            move(one, now);
        }
        // `Behind` is the latest time that the clock had shown before it went back. A clock that reaches it again has been corrected. If
        // that time lies years ahead, a leap of more than a week counts as the correction, too. Only the first such leap does: at later
        // ones the player may just have been away.
        const bool hasCaughtUp = HasReachedAgain(one.Behind, now);
        if (one.Behind.IsSet() && (hasCaughtUp || (hasLeaptFar && !one.WasMovedByClockLeap))) {
            if (one.At <= seen && isPutRight(one.At)) {
                move(one, one.At + (now - seen));  // the time that the clock skipped is not used up
                one.WasMovedByClockLeap = true;
            }
            if (hasCaughtUp) one.Behind = {}, one.WasMovedByClockLeap = false;
            hasMoved = true;
        }
        isAhead = isAhead || IsAhead(one.At, now);
        isInDoubt = isInDoubt || isAhead || one.Behind.IsSet();
    }
    if (!isAhead) {
        doubt.FoundAhead = doubt.FoundBehind = {};
    } else if (!found.IsSet()) {
        doubt.FoundAhead = now;
        doubt.FoundBehind = LatestTimeIfClockIsBehind();
    } else if (doubt.FoundBehind.IsSet() && found <= seen && (HasReachedAgain(doubt.FoundBehind, now) || hasLeaptFar)) {
        if (isPutRight(found)) doubt.FoundAhead = found + (now - seen);
        doubt.FoundBehind = {};
    }
    doubt.LastSeen = isInDoubt ? now : DateTime();
    if (hasMoved) SortPurchases();
    const auto hour = [](DateTime time) { return time.UnixSeconds() / 3600; };
    return hasMoved || found != doubt.FoundAhead || (isInDoubt && hour(seen) != hour(now));
}
