#include "frontend/shop/Packages.h"

#include <algorithm>

#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Web/ContentsRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "services/WebGameService/Achievements.h"
#include "services/WebGameService/Family.h"
#include "services/WebGameService/StoredCharacter.h"

namespace ViewModel {

namespace {

using WebGameService::Contracts::Models::BattlePass;

Ref<PackageRewardInfoViewModel> StepOf(const IES::IESClass& row) {
  const auto step = Ref<PackageRewardInfoViewModel>::New();
  step->RewardTitle(IES::GetName(row));
  step->RewardDesc(row.GetStringOrDefault("Description"));
  const auto add = [&](const Ref<IconViewModel>& icon, const Str& tip) {
    icon->ItemTip = tip;
    icon->SelectAble = false;
    step->RewardItemList.Add(icon);
  };
  if (const int32_t money = row.GetIntOrDefault("RewardGameMoney"); money > 0) add(IconOf({RewardType::GameMoney, money}), Text(326));
  if (const int32_t tp = row.GetIntOrDefault("RewardBonusTP"); tp > 0) add(IconOf({RewardType::BonusTP, tp}), "TP");
  for (const auto& [name, count] : Util::StringParserNew::ToStringIntDictionary(row.GetStringOrDefault("RewardItem")))
    if (const auto item = FindRow("Item", name)) add(IconOf(item, count), IES::GetName(*item));
  return step;
}

// A pass says which steps are done.
Ref<PackageInfoViewModel> PackageOf(int32_t classId, const BattlePass* pass) {
  const auto row = FindRow("Package", classId);
  if (!row) return nullptr;
  const auto package = Ref<PackageInfoViewModel>::New();
  package->PackageIES = row;
  package->ClassId = classId;
  package->Name = IES::GetName(*row);
  package->PackageDescription = row->GetStringOrDefault("Description");
  package->ShopDesc = row->GetStringOrDefault("ShopDescription");
  if (!IES::IESTableManager::Contains("LevelUpPackage")) return package;
  for (const auto& step : IES::IESTableManager::GetByCategory("LevelUpPackage", row->GetStringOrDefault("Source")))
    package->SubInfoList.Add(StepOf(*step))->Completed(pass && pass->CompletedList.Contains(step->ClassId()));
  return package;
}

// The family's battle passes, without those of its other heroes.
std::vector<const BattlePass*> Passes() {
  const auto& family = *client().FamilyData;
  const auto summary = client().Player ? family.Chars->GetOrDefault(client().Player->Name.view()) : nullptr;
  std::vector<const BattlePass*> passes;
  for (const BattlePass& pass : family.BattlePassList)
    if (pass.Scope == BattlePass::EScope::Family || pass.CharacaterGuid == (summary ? summary->Guid : 0)) passes.push_back(&pass);
  return passes;
}

}  // namespace

Ref<PackageInfoViewModel> PackageOf(int32_t classId) { return PackageOf(classId, nullptr); }
bool HasPackage(int32_t classId) {
  return std::ranges::any_of(Passes(), [&](const BattlePass* pass) { return pass->Id == classId; });
}

Promise<> PackagePopupViewModel::InitBattlePassList() {
  return WebReqLoadBattlePass(client()).Then(IfAlive([this](const auto&) {
    Packages packages{empty};
    for (const BattlePass* pass : Passes())
      if (const auto package = PackageOf(pass->Id, pass)) packages.Set(pass->Id, package);
    PackageList(packages);
  }));
}

}  // namespace ViewModel
