#include "frontend/shop/RestPoints.h"

#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Session/ZoneRequests.h"
#include "engine/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Wait.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/session/Events.h"
#include "frontend/session/Options.h"
#include "rules/ServiceCommon/RestPoints.h"
#include "wire/Packet/Message/Reward.h"

using Packet::Message::PKS_ZC_GET_REST_POINT_REWARD;
using ServiceCommon::RestPoints::Most, ServiceCommon::RestPoints::SecondsEach;

namespace ViewModel {

namespace {

// None for an item that isn't there.
RewardInfo RewardOf(const IES::IESClass& row) {
  const Str type = row.GetStringOrDefault("Type");
  if (type != "Item" && type != "FamilyItem") return {RewardType::GameMoney, row.GetIntOrDefault("RewardValue"), nullptr};
  const auto [name, count] = Util::StringParserNew::ToStringInt(row.GetStringOrDefault("RewardValue"), 1);
  const auto item = FindRow(type, name);
  return {type == "Item" ? RewardType::ItemForJob : RewardType::FamilyItem, item ? count : 0, item};
}

}  // namespace

void RestRewardViewModel::Init() {
  Seq<Ref<RestRewardSlotViewModel>> slots{empty};
  if (IES::IESTableManager::Contains("RestPointReward"))
    for (const auto& row : IES::IESTableManager::GetTable("RestPointReward")->Rows()) {
      const auto& slot = slots.Add(Ref<RestRewardSlotViewModel>::New());
      slot->RestPointPrice = row->GetIntOrDefault("UsePoint");
      slot->Reward = RewardOf(*row);
    }
  if (slots.empty()) engine::Log::Error("RestPointReward IesTable Not Found!!");
  CurrentRestPoint(client().FamilyData->GetOrDefault("RestPoint", 0));
  RestRewardSlotVmList(slots);
}

bool RestRewardViewModel::CheckRestRewardAble() {
  bool isAny = false;
  for (const auto& slot : RestRewardSlotVmList()) {
    slot->IsRewardAble(CurrentRestPoint() >= slot->RestPointPrice);
    isAny |= slot->IsRewardAble();
  }
  return isAny;
}

void RestRewardViewModel::Take() {
  Busy([] { return AskZone<PKS_ZC_GET_REST_POINT_REWARD>(ClientLib::ReqZoneGetRestPointReward); },
       [this](const PKS_ZC_GET_REST_POINT_REWARD& answer) {
         if (answer.result != PKS_ZC_GET_REST_POINT_REWARD::RESULT::SUCCESS) return Toast(Text(1121));
         Taken(answer.resultPoint);
         OnRestPointRewardedHandler();
         RedDotTreeInvalidateEventHandler();
       });
}
void RestRewardViewModel::Taken(int32_t pointsLeft) {
  Rewards rewards;
  for (const auto& slot : RestRewardSlotVmList()) {
    if (CurrentRestPoint() < slot->RestPointPrice) continue;
    if (slot->Reward.Count) rewards.push_back(slot->Reward);
    slot->IsRewarded(true);
  }
  ShowRewards(rewards, Text(1688));
  CurrentRestPoint(pointsLeft);
  if (CheckRestRewardAble())
    for (const auto& slot : RestRewardSlotVmList()) slot->IsRewarded(false);
}

}  // namespace ViewModel

void UIElement_RestRewardPopup::Changed(const Change& change) {
  DRAW(RestRewardSlotVmList) Table_RewardItemSlot.Fill(vm->RestRewardSlotVmList());
  DRAW(CurrentRestPoint) {
    SetLabelText(Label_TotalRestPoint, Format("{0}/{1}", vm->CurrentRestPoint(), Most));
    Slider_TotalRestPoint->Fill = Share(vm->CurrentRestPoint(), Most);
  }
  SetActive(Obj_UnableMask, !vm->CheckRestRewardAble());
}

void UIElement_RestRewardPopup::OnClick_RequestRestReward() {
  if (!vm->CheckRestRewardAble()) return Toast(Text(1794));
  Ask(Text(1795, vm->CurrentRestPoint()), Text(311), [this] { vm->Take(); });
}

void UIElement_RestRewardPopup::SetLocalPush() const {
  const int32_t missing = Most - client().FamilyData->GetOrDefault("RestPoint", 0);
  if (OptionAlarmGame() == 1 && missing > 0) LocalPush("RestPoint", missing * SecondsEach);
}
