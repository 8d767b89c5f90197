#include "playerdata/bought_time.h"

#include <algorithm>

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
    }
    const auto player = PlayerSaveLoadService::AuthCollection().GetSnapshot();
    if (player && player->LatestTime > now + Duration::FromDays(1)) doubt.BoughtBehind = player->LatestTime;
}

bool BoughtTime::Look() {
    const DateTime now = TimeService::CurrentTime();
    const ClockDoubt before = doubt;
    if (doubt.BoughtBehind.IsSet() && now >= doubt.BoughtBehind) begin = now;
    if (now >= doubt.BoughtBehind || Left() == 0) doubt.BoughtBehind = {};
    if (begin <= now) doubt.FoundAhead = {};
    else if (!doubt.FoundAhead.IsSet()) doubt.FoundAhead = now;
    return doubt.BoughtBehind != before.BoughtBehind || doubt.FoundAhead != before.FoundAhead;
}
