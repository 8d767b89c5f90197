#include "analytics/attribution.h"

#include "analytics/analytics.h"
#include "foundation/log_helper.h"
#include "playerdata/player_service.h"

// Sends an event to the attribution service. False when that failed, or in developer mode.
static bool SendEvent(std::string_view event, const Analytics::Parameters& values = {}) {
    if (PlayerService::IsCheating()) return false;
    try {
        outside::Outside::Get().attribution->Log(event, values);
        return true;
    } catch (const std::exception& error) {
        LogHelper::LogException(error);
        return false;
    }
}

// Notes in the attribution service's log which callback the service has called, and with what text.
static void LogCallback(const char* callback, const std::string& text) {
    outside::Outside::Get().attribution->WriteLog(fmt::format("{} {}", callback, text));
}

void AppsFlyerListener::onConversionDataSuccess(const std::string& conversionData) {
    LogCallback("onConversionDataSuccess", conversionData);
}
void AppsFlyerListener::onConversionDataFail(const std::string& error) { LogCallback("onConversionDataFail", error); }
void AppsFlyerListener::onAppOpenAttribution(const std::string& attributionData) { LogCallback("onAppOpenAttribution", attributionData); }
void AppsFlyerListener::onAppOpenAttributionFailure(const std::string& error) { LogCallback("onAppOpenAttributionFailure", error); }

void AppsFlyerService::Initialize(const outside::Attribution::Settings& settings, AppsFlyerListener* listener) {
    outside::Outside::Get().attribution->Start(settings, listener);
    _isInitialized = true;
    if (std::exchange(_callFirstOpen, false)) LogEventFirstOpen();
}

void AppsFlyerService::LogEventFirstOpen() { SendEvent("af_first_open"); }
void AppsFlyerService::LogEventCompleteFirstTutorial() { SendEvent("af_complete_tut"); }
void AppsFlyerService::LogEventCompleteCampaign(int number) { SendEvent("af_complete_stage_" + std::to_string(number)); }

void AppsFlyerService::LogEventAdComplete(const AdRevenue& ad) {
    const std::string revenue = fmt::format("{}", ad.revenue);
    const bool isCounted = SendEvent(
        "ad_revenue", {{"monetization_network", ad.network}, {"mediation_network", "appLovin"}, {"revenue", revenue}, {"currency", "USD"},
                          {"country", ad.country}, {"ad_unit", ad.adUnit}, {"ad_type", "reward_ads"}, {"placement", ad.placement}});
    if (isCounted)
        SendEvent("af_ad_complete",
            {{"ads_type", "reward_ads"}, {"ads_network", ad.network}, {"ad_location", ad.placement}, {"revenue", revenue}});
}

void FirebaseAdsTracker::LogAdsClick() { Analytics::Log("ad_click"); }

void FirebaseAdsTracker::LogAdsImpression(const AdRevenue& ad) {
    Analytics::Log("ad_impression", {{"ad_platform", "appLovin"}, {"ad_source", ad.network}, {"ad_unit_name", ad.adUnit},
                                        {"ad_format", ad.format}, {"currency", "USD"}, {"source", ad.placement}, {"value", ad.revenue}});
}
