// What the device tells the player while he doesn't play, and whether he wants that.
#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Client.h"
#include "frontend/publisher/Lumo.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/publisher/Sdk.h"
#include "frontend/session/Options.h"
#include "frontend/shell/ProjectEnvironments.h"
#include "rules/ServiceCommon/RestPoints.h"

namespace Log = Logger::Log;

namespace {

constexpr char kLogger[] = "Publisher";

struct NotificationTime {
  int32_t year{}, month{}, day{}, hour{}, minute{}, sec{};
  FIELDS(year, month, day, hour, minute, sec)
};
struct Notification {
  // The row's ClassId, by which RemoveAllLocalPush cancels the note again.
  int32_t notificationID{};
  Str title, message, meta = "{callback으로 전달받을 meta}";  // as the publisher knows the game's notices
  int32_t pushType{}, badgeNumber{};                          // 0: at that time
  Str groupID;
  NotificationTime time;
  FIELDS(notificationID, title, message, meta, pushType, badgeNumber, groupID, time)
};

struct PushPolicy {
  Str key = "";
  bool enable{};
  FIELDS(key, enable)
};
struct PushPolicies {
  PushPolicy adPolicy{"1"}, nightPolicy{"2"};
  FIELDS(adPolicy, nightPolicy)
};
struct PushPolicyResult : WYQA::ZQXPResult {
  struct Set {
    // May be null, so that GetPushPolicy can tell an answer without policies from one in which
    // both are off.
    Ref<PushPolicies> policies;
    FIELDS(policies)
  } result;
  FIELDS_OF(ZQXPResult, result)
};

IES::RowList Rows() {
  // A missing table counts as one without rows, so scheduling and cancelling then do nothing.
  return IES::IESTableManager::Contains("LocalPushNotify") ? IES::IESTableManager::GetTable("LocalPushNotify")->Rows() : IES::RowList();
}

// By the device's clock.
void PushAt(std::string_view name, const DateTime& time) {
  // Doesn't stop at the first match: if several rows bear the name, each gives a note.
  for (const auto& row : Rows()) {
    if (row->ClassName() != name) continue;
    Notification note{row->ClassId(), row->GetStringOrDefault("Title"), row->GetStringOrDefault("Message")};
    note.time = {time.Year(), time.Month(), time.Day(), time.Hour(), time.Minute(), time.Second()};
    Log::Info(kLogger, "{0}/{1}/{2:yyyy.M.d.H.m.s}", note.title, note.message, time);
    // The line in the log is written on every platform; only the sending needs a phone.
    if (IsPhone()) WYQA::Show("dispatchLocalPush", Str(Json::Encode(note)));
  }
}

}  // namespace

void LocalPush(const Str& row, double seconds) { PushAt(row, DateTime::Now().AddSeconds(seconds)); }

void AddAllLocalPush() {
  const auto& family = *client().FamilyData;
  // With 3 points missing, the note is due after 3 times SecondsEach, when the last of them is
  // back.
  const int32_t missing = ServiceCommon::RestPoints::Most - family.GetOrDefault("RestPoint", 0);
  // With full points there is no note, as it would be due at once.
  if (family.GetBool("Unlock_Event") && missing >= 1) LocalPush("RestPoint", missing * ServiceCommon::RestPoints::SecondsEach);
  const auto& furniture = *family.FurnitureInven;
  const std::pair<const char*, std::optional<DateTime>> works[]{{"Product", furniture.GetProductsLastCompleteTime()},
                                                                {"Cook", furniture.GetCookTaskLastCompleteTime()},
                                                                {"Task", furniture.GetTaskLastCompleteTime()}};
  // Work without an end time gives no note. The others are converted, since PushAt takes times by
  // the device's clock.
  for (const auto& [name, end] : works)
    if (end) PushAt(name, end->ToLocalTime());
}
void RemoveAllLocalPush() {
  // Goes by the table, not by what was scheduled: each row's number is cancelled, whether or not a
  // note waits under it.
  for (const auto& row : Rows())
    if (IsPhone()) WYQA::Show("cancelLocalPush", row->ClassId());
}

void PushInit() {
  if (!IsPhone()) return;
  Log::Info(kLogger, "Lumo PushInit");
  const auto ignored = [] { return WYQA::Listener([](auto, auto&) {}); };  // its token, and that it is registered
  // Two separate listeners, one for each answer, and their places among the arguments matter.
  WYQA::Show("pushInit", ignored(), ignored(), false, ProjectEnvironments::PushSenderId);
}

void SetPushPolicy() {
  if (!IsPhone()) return;
  PushPolicies policies;
  // The options are numbers, of which only 1 means on.
  policies.adPolicy.enable = OptionAlarmAdvertisement() == 1;
  policies.nightPolicy.enable = OptionAlarmNight() == 1;
  // The empty function is allowed: Answers tests it before calling, so the reply is decoded and
  // dropped.
  WYQA::Call("setPushPolicy", Str(Json::Encode(policies)), WYQA::Answers<WYQA::ZQXPResult>({}));
}
void GetPushPolicy() {
  if (!IsPhone()) return;
  WYQA::Call("getPushPolicy", WYQA::Answers<PushPolicyResult>([](const PushPolicyResult& answer) {
               Log::Info(kLogger, "Lumo GetPushPolicy WYQErrorCode: {0}", answer.errorCode);
               const bool isKnown = answer.errorCode == WYQA::Success;
               const auto& policies = answer.result.policies;
               // Three cases: after an error both options are turned off; on success with policies
               // they are taken over; on success without policies the options stay as they were.
               if (!isKnown || policies) {
                 // `isKnown` has to be tested first, because after an error `policies` may be
                 // null.
                 const bool advertises = isKnown && policies->adPolicy.enable;
                 OptionAlarmAdvertisement(advertises);
                 // Night pushes depend on advertisement: if the publisher says off for that and on
                 // for the night, both options end up off.
                 OptionAlarmNight(advertises && policies->nightPolicy.enable);
               }
               // Runs in all three cases, if the options have set it.
               if (RefreshPushOption) RefreshPushOption();
             }));
}
