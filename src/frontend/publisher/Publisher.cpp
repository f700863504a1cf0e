/*
 * The functions here have empty bodies: a call returns at once, with nothing shown, logged or
 * scheduled.
 */
#include "frontend/publisher/Publisher.h"

void FunnelLog(const Str&) {}
void DrubekEventTracking(const Str&) {}

void UiPromotionBanner(const Str&) {}
void ShowLobbyBanner() {}
void ZonePromotionBanner() {}
void ShowToday() {}
void CheckPromotionBanner() {}
void ShowInAppWebView(const Str&) {}
void ShowHelpCenter(const Str&) {}

void LocalPush(const Str&, const Str&, double) {}
void AddAllLocalPush() {}
void RemoveAllLocalPush() {}
