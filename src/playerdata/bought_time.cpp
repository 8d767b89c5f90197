#include "playerdata/bought_time.h"

#include <algorithm>

#include "playerdata/bought_for_good.h"
#include "playerdata/player_auth_service.h"

// A damaged record neither runs over nor lasts for ever.
static int64_t InBounds(int64_t seconds) { return std::clamp<int64_t>(seconds, 0, int64_t{100} * 366 * TimeConstant::SECONDS_OF_ONE_DAY); }

int64_t BoughtTime::Left() const {
    const DateTime now = TimeService::CurrentTime();
    const DateTime from = begin <= now ? begin : doubt.FoundAhead.IsSet() ? std::min(doubt.FoundAhead, now) : now;
    return std::max<int64_t>(0, InBounds(seconds) - (now - from).ticks / Duration::kPerSecond);
}

void BoughtTime::Add(int64_t more) {
    const DateTime now = TimeService::CurrentTime();
    if (Left() > 0) {
        seconds = InBounds(InBounds(seconds) + more);
    } else {
        begin = now;
        seconds = more;
        doubt = {};
        purchases.clear();
    }
    purchases.push_back({now, more});
    const auto player = PlayerSaveLoadService::AuthCollection().GetSnapshot();
    if (!player || player->LatestTime <= now + Duration::FromDays(1)) return;
    doubt.BoughtBehind = player->LatestTime;
    doubt.SecondsBehind = InBounds(doubt.SecondsBehind + more);
    doubt.LastSeen = now;
}

bool BoughtTime::Join(const BoughtTime& other) {
    const int64_t here = Left(), there = other.Left();
    if (there <= 0) return false;
    int64_t apart = 0;
    for (const TimeBought& one : AddMissing(purchases, other.purchases)) apart = InBounds(apart + InBounds(one.Seconds));
    const int64_t all = std::max(there, here + std::min(there, apart));
    if (there > here) {
        begin = other.begin;
        seconds = other.seconds;
        doubt = other.doubt;
    }
    seconds = InBounds(InBounds(seconds) + all - Left());
    return all > here;
}

bool BoughtTime::Look() {
    const DateTime now = TimeService::CurrentTime();
    const ClockDoubt before = doubt;
    if (doubt.BoughtBehind.IsSet()) {
        const Duration passed = now - doubt.LastSeen;
        const bool isThere = now >= doubt.BoughtBehind;
        // It may have been right all the time, and only have gone on. If it was put right, what it skipped has not passed.
        if (isThere && passed > Duration::FromDays(1) && Left() < doubt.SecondsBehind) {
            begin = now;
            seconds = doubt.SecondsBehind;
        }
        if (isThere) {
            doubt = {.FoundAhead = doubt.FoundAhead};
        } else if (passed < Duration() || passed > Duration::FromHours(1)) {
            doubt.SecondsBehind = InBounds(doubt.SecondsBehind - InBounds(passed.ticks / Duration::kPerSecond));
            doubt.LastSeen = now;
        }
    }
    if (begin <= now) doubt.FoundAhead = {};
    else if (!doubt.FoundAhead.IsSet()) doubt.FoundAhead = now;
    return doubt.BoughtBehind != before.BoughtBehind || doubt.LastSeen != before.LastSeen || doubt.FoundAhead != before.FoundAhead;
}
