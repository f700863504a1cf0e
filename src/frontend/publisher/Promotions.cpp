// The publisher's banners and promotions, one at a time.
#include <algorithm>
#include <deque>

#include "client/Session/Globals.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/publisher/Lumo.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/publisher/Sdk.h"
#include "frontend/shell/TextDictionary.h"
#include "frontend/system/ErrorPopup.h"

namespace Log = Logger::Log;

namespace {

constexpr char kLogger[] = "Publisher";

// Banners come in groups, each with one number for Android and the next for iPhones.
enum Group : int32_t { Maintenance = 1, Lobby = 3, RegionBlocked = 5 };

void ShowBanner(Group group, Func<void()> onFail = {}) {
  if (!IsPhone()) return;
  // The flag counts as 0 or 1: Lobby gives 3 on Android and 4 on an iPhone. New groups therefore
  // need two free numbers.
  const int32_t code = group + IsIPhone;
  WYQA::Show("showBanner", code, WYQA::Listener([code, onFail](std::string_view operation, const std::string& json) {
               Log::Info(kLogger, "ShowBanner({0}), {1}: {2}", code, operation, json);
               if (operation == "onFail" && onFail) onFail();
             }));
}
Func<void()> ShowsError(int32_t text) {
  return [text] { ShowError({.Message = BuiltinTextDictionary::Get(text), .Code = WYQA::Maintenance}); };
}

// Keys of promotions, of which one is fetched and shown at a time.
std::deque<Str> waiting;
// Set from the request for a promotion until it is refused or over. While it is set,
// CheckPromotionBanner starts no other.
bool isShowing = false;

// A key that waits already isn't added again. That includes the one on show, which stays in the
// queue until Drop.
void Enqueue(const Str& key) {
  if (IsPhone() && std::ranges::find(waiting, key) == waiting.end()) waiting.push_back(key);
}
void Drop(const Str& key) {
  if (const auto found = std::ranges::find(waiting, key); found != waiting.end()) waiting.erase(found);
}

// Touches inside it are told, too; it is over with its own tag.
void ShowPromotion(const Str& key) {
  constexpr int32_t kShown = 50;
  WYQA::Show("showPromotion", key, true, WYQA::Answers<WYQA::ZQXPResult>([key](const WYQA::ZQXPResult& answer) {
               Log::Warn(kLogger, "ShowPromotion - tag: {0}, {1}", answer.requestTag, answer.errorText);
               // Other tags leave `isShowing` set, so the next promotion doesn't open over this
               // one.
               if (answer.requestTag != kShown) return;
               Drop(key);
               isShowing = false;
             }));
}

}  // namespace

void ShowMaintenanceBanner() { ShowBanner(Maintenance, ShowsError(39)); }
void ShowRegionBlockedBanner() { ShowBanner(RegionBlocked, ShowsError(40)); }
void ShowLobbyBanner() { ShowBanner(Lobby); }
void ShowEndingBanner() {
  if (IsPhone()) WYQA::Show("showEndingBanner", WYQA::Listener([](auto, auto&) {}));
}
void ShowToday() {
  if (IsPhone()) WYQA::Show("showToday", 0, true, WYQA::Listener([](auto, auto&) {}));
}

void UiPromotionBanner(const Str& key) {
  // Off phones this returns quietly, since Enqueue does nothing there; the error is only for
  // phones whose Lumo status isn't Success.
  if (!IsPhone() || Lumo().Status == LumoServerStatus::Success) return Enqueue(key);
  Log::Error(kLogger, "PromotionBanner({0}) print failure, LumoServerStatus:{1}", key, EnumName(Lumo().Status));
}

void ZonePromotionBanner(const Str& zone) {
  // Queued before the table is looked at, so it goes ahead of the zone's own banner and comes even
  // if the zone has none.
  Enqueue("4");
  if (!IES::IESTableManager::Contains("LumoBanner")) return Log::Error(kLogger, "Not Found LumoBanner.xml");
  for (const auto& row : IES::IESTableManager::GetByCategory("LumoBanner", "Zone")) {
    if (row->GetStringOrDefault("ZoneName") != zone) continue;
    // Once for each account.
    auto& settings = ClientLib::Globals::Stowlet();
    const Str seen = Format("ZoneBanner_{0}", row->ClassName());
    // The first row of the zone decides: if it was seen, later rows of the same zone aren't tried.
    if (settings.GetBool(Stowlet::EKeyType::Account, seen)) return;
    // Marked when it is queued, not when it is shown, so a promotion that is refused later doesn't
    // come back for this account.
    settings.Set(Stowlet::EKeyType::Account, seen, true);
    return Enqueue(row->ClassName());
  }
}

void CheckPromotionBanner() {
  if (isShowing || waiting.empty() || IsInAppWebViewOpen()) return;
  isShowing = true;
  const Str key = waiting.front();
  // Fetching comes first, showing second. On success `isShowing` stays set, and ShowPromotion's
  // answer clears it.
  WYQA::Show("getPromotion", key, true, WYQA::Answers<WYQA::ZQXPResult>([key](const WYQA::ZQXPResult& answer) {
               if (answer.errorCode == WYQA::Success) return ShowPromotion(key);
               Log::Warn(kLogger, "GetPromotion({0}) - {1}", key, answer.errorCode);
               // A refused key is dropped instead of tried again; otherwise it would stay in front
               // and hold up the others.
               Drop(key);
               isShowing = false;
             }));
}
