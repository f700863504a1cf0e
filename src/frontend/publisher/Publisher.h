// What the game tells its publisher, and what that shows in it. Only phones have the publisher's platform: elsewhere nothing happens.
#pragma once

#include "base/Func.h"
#include "base/Str.h"

// The steps of the player's way: to the publisher, and to the service that counts what advertisement brings.
void FunnelLog(const Str& step);
void DrubekEventTracking(const Str& event);

// Banners, by the key of the screen that opens or closes; for the lobby, the field, and what is news today.
void UiPromotionBanner(const Str& key);
void ShowLobbyBanner();
void ZonePromotionBanner();
void ShowToday();
void CheckPromotionBanner();  // in each frame: shows what waits
void ShowInAppWebView(const Str& address);
void ShowHelpCenter(const Str& page = "");

// Notes that the device shows after a time, while the game is away.
void LocalPush(const Str& key, const Str& text, double seconds);
void AddAllLocalPush();
void RemoveAllLocalPush();
