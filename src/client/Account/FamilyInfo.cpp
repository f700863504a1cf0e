/*
 * Holds the family's state in one object and fills its inventories from the server's answers. Init
 * takes the login answer, sets a number of fields itself and leaves the rest to Load; Update runs
 * Load alone for the answer on return to the barrack. Load rebuilds the named numbers in props_
 * before it fills the inventories, and the storage reads its extension from those numbers. Reset
 * empties the lists but keeps the inventory objects, so references to them stay valid.
 */
#include "client/Account/FamilyInfo.h"

#include <algorithm>

#include "client/Account/BarrackPartner.h"
#include "client/Account/BlockList.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/CharacterInventory.h"
#include "client/Account/DailyContents.h"
#include "client/Account/DungeonFeeInventory.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/FurnitureInventory.h"
#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/Pure.h"
#include "rules/ServiceCommon/Services.h"
#include "services/WebGameService/AllRecords.h"

namespace ClientLib::Family {

using namespace WebGameService::Contracts;
namespace Models = WebGameService::Contracts::Models;
using IES::IESTableManager::GetClass;
using Models::Persistency::DbItemObject;

// DailyEvents and FamilyStorage receive *this before props_, which is declared last, has been
// constructed. Their constructors may keep the reference but must not read properties through it.
FamilyInfo::FamilyInfo()
    : Asset(Ref<Models::FamilyAsset>::New()),
      RepresentCharacter(Ref<Models::FamilyRepresentChar>::New()),
      Chars(Ref<CharacterInventory>::New()),
      FamilyItems(Ref<FamilyInventory>::New()),
      FurnitureInven(Ref<FurnitureInventory>::New()),
      BarrackPartner(Ref<BarrackPartnerContainer>::New()),
      Fellows(Ref<FellowInventory>::New()),
      DailyQuestList(Ref<DailyQuests>::New()),
      DailyEventList(Ref<DailyEvents>::New(*this)),
      DungeonFeeInven(Ref<DungeonFeeInventory>::New()),
      BuffInventory(Ref<FamilyBuffInventory>::New()),
      Storage(Ref<FamilyStorage>::New(*this)),
      Block(Ref<BlockList>::New()) {}

FamilyInfo::~FamilyInfo() = default;

// Stores the value before it raises the event, so listeners already read the new one. Keys without
// a usable name are dropped silently, and the overload that takes a string raises no event.
void FamilyInfo::Set(GameCommon::EPropId key, int32_t value) {
  const std::string_view name = NameOf(key).Text();
  if (name.empty() || name == "None") return;
  Set(name, value);
  OnSetFamilyProperty(key);
}

void FamilyInfo::SetCash(const Ref<ServiceCommon::CashSimpleInfo>& cash) {
  // Without cash data both balances stay as they are, which is why Init sets them to 0 first.
  if (!cash) return;
  Tp = cash->TP;
  BonusTp = cash->BonusTP;
}

void FamilyInfo::AddTitle(const Seq<int32_t>& titles) {
  for (const int32_t id : titles) Titles.Add(id);
}

// A pass of family scope counts for every character, one of character scope just for the guid it
// names. An empty list gives false.
bool FamilyInfo::ApplyBattlePass(uint64_t charGuid) const {
  using EScope = Models::BattlePass::EScope;
  return std::ranges::any_of(BattlePassList, [&](const Models::BattlePass& pass) {
    return pass.Scope == EScope::Family || (pass.Scope == EScope::Character && pass.CharacaterGuid == charGuid);
  });
}

// The template can be defined here because Init and Update, its two callers, are in the same file.
template <class Answer>
void FamilyInfo::Load(Client& client, const Answer& answer) {
  props_.clear();
  for (const auto& [name, value] : answer.Props) props_[name] = value;
  // Unlocks come after Props, so an unlock sets its name to 1 even if Props held another value for
  // it. Ids without a row are skipped.
  for (const int32_t id : answer.Unlocks)
    if (const auto unlock = GetClass("Unlock", id)) Set(unlock->ClassName(), 1);
  Chars->Load(answer.Characters);
  Fellows->Clear();
  Fellows->Load(answer.Fellows);
  DungeonFeeInven->Load(answer.DungeonFees);
  for (const auto& [shopId, count] : answer.FurnitureShopPurchaseCounts) FurnitureInven->SetPackagePurchaseCount(shopId, count);
  FurnitureInven->Load(client, answer.Furniture);
  // A null list means that the storage isn't part of the answer and stays as it is; an empty one
  // does clear it.
  if (!answer.FamilyStorage.IsNull()) LoadStorage(answer.FamilyStorage);
  if (!answer.FamilyStorageDisplaySlots.IsNull()) Storage->LoadStorageDisplaySlots(answer.FamilyStorageDisplaySlots);
}

void FamilyInfo::LoadStorage(const Seq<DbItemObject>& items) {
  Storage->Clear();
  for (const DbItemObject& stored : items) {
    // The handle is derived from the guid. LoadStorageDisplaySlots converts its guids in the same
    // way, and that is how a slot finds its item.
    const auto item = ItemFactory::CreateInstance(stored.ClassId, IES::GUIDGroup::ConvertHandle(IES::GUID{stored.Guid}));
    if (!item) continue;
    item->Guid = stored.Guid;
    for (const auto& [name, value] : stored.Props) item->Set(name, value);
    // Set after Props, so these four values win over properties of the same name.
    item->Set("Reinforce", stored.Reinforce);
    item->Set("Transcendence", stored.Transcendence);
    item->Set("Level", stored.Level);
    item->Set("Exp", stored.Exp);
    Storage->Add(item);
  }
}

void FamilyInfo::Init(Client& client, const FamilyLoadResponse& familyData) {
  Guid = familyData.Guid;
  AccountName = familyData.AccountName;
  FamilyName = familyData.FamilyName;
  Asset = familyData.Asset;
  FamilyPoint = familyData.FamilyPoint;
  // Both levels start out equal, so a login doesn't look like a level-up.
  FamilyLevel = PrevFamilyLevel =
      PureFormula::Pure::CalcFamilyLevel(IES::IESTableManager::GetTable("Exp"), static_cast<double>(FamilyPoint));
  Tp = BonusTp = 0;
  SetCash(familyData.CurrentCash);
  MaxCharSlot = familyData.MaxCharSlot;
  // Needed before Load, which leaves unlisted categories alone: without it they would keep the
  // amounts of the previous login.
  DungeonFeeInven->Clear();
  DungeonFeeInven->Init();  // the answer lists only what was spent
  Load(client, familyData);

  Guild = familyData.Guild;
  RepresentCharacter = familyData.RepresentChar;
  FamilyItems->Load(familyData.Items);
  // The grade comes from the table and not from the answer, with 1 if the row has none. Entries
  // without a row are left out.
  FamilyVidarus.clear();
  for (const auto& vidaru : familyData.Vidarus)
    if (const auto row = GetClass("Vidaru", vidaru.ClassId))
      FamilyVidarus.push_back({vidaru.ClassId, vidaru.Exp, row->GetIntOrDefault("Grade", 1), vidaru.Rank});
  BarrackPartner->Load(familyData.BarrackPartnerBatch);
  Block->Load(familyData.FamilyBlockList);
  Titles.clear();
  AddTitle(familyData.Titles);
  BattlePassList.assign(familyData.BattlePassList.begin(), familyData.BattlePassList.end());
}

void FamilyInfo::Update(Client& client, const FamilyLoadByReturnBarrack::Response& familyData) { Load(client, familyData); }

// Dungeon fees and titles aren't touched here; Init clears both before it fills them again.
void FamilyInfo::Reset() {
  props_.clear();
  Chars->Clear();
  FamilyItems->Clear();
  FamilyVidarus.clear();
  Fellows->Clear();
  FurnitureInven->Clear();
  FurnitureInven->ClearPackagePurchaseCounts();
  FamilyCompanions.clear();
  BattlePassList.clear();
  Storage->Clear();
  BuffInventory->Clear();
  DailyQuestList->Clear();
  DailyEventList->Clear();
}

}  // namespace ClientLib::Family
