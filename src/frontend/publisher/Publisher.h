// What the game tells its publisher, and what that shows in it. Only phones have the publisher's platform: elsewhere nothing happens.
#pragma once

#include "base/Func.h"
#include "base/Seq.h"
#include "base/Str.h"

// The steps of the player's way: to the publisher, and to the service that counts what advertisement brings.
void FunnelLog(const Str& step);
void FunnelLogOfQuest(const Str& quest);
void DrubekEventTracking(const Str& event);
void DrubekRevenueTracking(const Str& event, double amount, const Str& currency);

// What the player does. The chat's group is "World", "Zone" or "Channel".
void ZqxLogUser_Char_Chat(const char* group, const Str& text);
void ZqxLog_Char_GameOptionChange(const char* category, const char* type, const char* option, const Str& before, const Str& after);
void ZqxLog_User_Leave(int64_t member, const Str& type);
void ZqxLog_User_AccountSync(const Str& type, int32_t loginType, const Str& platformUser, int64_t platformNumber, const Str& error);
void SendStageLog(int32_t stage, const Str& comment);
void SendErrorLog(int32_t code, const Str& comment);
void SetCorvaneAnalyticsUserExtraInfo(const Str& key, const Str& value);

// Pictures over all of the game. Promotions wait for each other, by the key of the screen that opens or closes, or of the zone.
void UiPromotionBanner(const Str& key);
void ZonePromotionBanner(const Str& zone);
void CheckPromotionBanner();  // in each frame: shows what waits
void ShowMaintenanceBanner();
void ShowRegionBlockedBanner();
void ShowLobbyBanner();
void ShowEndingBanner();
void ShowToday();

// The publisher's pages.
void ShowInAppWebView(int32_t marginX, int32_t marginY, const Str& address, const Seq<Str>& links = {});
void CloseInAppWebView();
bool IsInAppWebViewOpen();
void ShowHelpCenter(const Str& character = "");
void ShowPublisherNotice();
void ShowFAQ();
void ShowPlate(int32_t group = 1);
void ShowWeb(const Str& address, const Str& title);
void CloseWeb();

// Notes that the device shows after a time, while the game is away; by their rows of "LocalPushNotify".
void LocalPush(const Str& row, double seconds);
void AddAllLocalPush();
void RemoveAllLocalPush();
// Which pushes the publisher may send: the options take over what he knows, and he what they say.
void PushInit();
void GetPushPolicy();
void SetPushPolicy();
inline Func<void()> RefreshPushOption;  // after the options have changed so

// Other networks. What they answer changes nothing in the game.
void Share();
void ShowOfferwall();
void SnsConnect(int32_t kind);
void SnsDisconnect(int32_t kind);
void GetSnsConnectionStatus();
void GetSnsTokenList();
void GetSnsUserInfo();
void GetFriends(int32_t kind);
void GetAdvertisingId();
