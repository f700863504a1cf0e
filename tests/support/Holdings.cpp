#include "tests/support/Holdings.h"

#include "data/IES/IESTableManager.h"
#include "services/WebGameService/AllRecords.h"
#include "zone/Combat/AbilityInstance.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Contracts/ILocalServer.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/CompanionInstance.h"
#include "zone/Items/FamilyItem.h"
#include "zone/Items/FellowInstance.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocFamilyStorage.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/StorageItemInstance.h"
#include "zone/Items/VidaruInstance.h"
#include "zone/Objects/FieldObjectTravel.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"

using namespace ZoneServerLib;
using namespace WebGameService::Contracts::Models::Persistency;

namespace Tests {

Ptr<ZoneServerLib::Client> ZoneClient(const Play& play) {
  const auto& engine = static_cast<GameEngine&>(*play->Client.LocalServer()->GetEngine());
  // Those of earlier logins may still be there.
  return engine.ClientMng().Find(
      [&](ZoneServerLib::Client& each) { return each.Player() && each.Player()->Handle() == play->Client.PlayerHandle; });
}

static FieldObject& ZonePlayer(const Play& play) { return *ZoneClient(play)->Player(); }

// `use` gets each row's class id and name.
static void ForEachRow(std::string_view table, const auto& use) {
  if (!IES::IESTableManager::Contains(table)) return;
  for (const auto& row : IES::IESTableManager::GetTable(table)->Rows()) use(row->ClassId(), row->ClassName());
}

static PcLoadInfo HeroOf(FieldObject& player) {
  PcLoadInfo hero;
  hero.Level = player.Level();
  hero.Exp = player.Exp();
  hero.JobId = player.CurrentJob()->ClassId();
  for (const auto& job : player.JobInventory()->Instances()) {
    DbJobObject& record = hero.Jobs.Add({});
    record.ClassId = job->ClassId();
    record.Props.Set("JobExp", job->JobExp());
  }
  for (const auto& ability : player.AbilityInventory()->Abilities())
    hero.Abilities.Set(ability->ClassId(), {ability->ClassId(), ability->Level()});
  const auto& items = *player.Items();
  for (const auto& [handle, item] : items.GetItems()) {
    DbItemObject& record = hero.Items.Add(Terminal::ItemRecord(*item));
    record.Cards = item->ToDbItemObject().Cards;
    for (const auto& [slot, worn] : items.GetEquippedSlots()) {
      if (worn != item) continue;
      record.IsEquipped = true;
      record.Slot = slot;
    }
  }
  const auto addQuests = [&hero](Components::FocQuestCommon& quests) {
    ForEachRow("Quest", [&](int32_t classId, std::string_view) {
      ProgressCheckerState state;
      if (!quests.TryGetStateFromRecord(classId, state)) return;
      DbIESObject& record = hero.QuestProgressCheckers.Add({.ClassId = classId});
      record.Props.Set("Status", static_cast<int32_t>(state));
      if (const auto step = quests.GetProgressChecker(classId)) record.Props.Set("Value", step->Value());
    });
  };
  addQuests(*player.QuestMain());
  addQuests(*player.QuestSub());
  hero.EquipVidaruId = player.VidaruInventory()->EquipVidaruId();
  if (const auto fellow = player.FellowInventory()->EquipFellow()) hero.SummonedFellowId = fellow->ClassId();
  return hero;
}

std::string HoldingsInClient(const Play& play) { return Terminal::ListHoldings(Terminal::HoldingsOf(play->Client)); }

std::string HoldingsInZone(const Play& play) {
  FieldObject& player = ZonePlayer(play);
  FamilyLoadInfo family;
  family.Player = Ref<PcLoadInfo>::New(HeroOf(player));
  family.CurrentGameMoney = player.GameMoney();
  family.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(ServiceCommon::CashSimpleInfo{player.Cash(), 0});
  ForEachRow("FamilyItem", [&](int32_t classId, std::string_view) {
    if (const auto item = player.FamilyItems()->FindFamilyItem(classId)) family.FamilyItems.Add({classId, item->StackCount()});
  });
  ForEachRow("Vidaru", [&](int32_t classId, std::string_view) {
    if (const auto vidaru = player.VidaruInventory()->Find(classId)) family.FamilyVidarus.Add({classId, vidaru->Exp(), vidaru->Rank()});
  });
  ForEachRow("Companion", [&](int32_t classId, std::string_view name) {
    if (const auto companion = player.FamilyCompanions()->Find(name)) family.FamilyCompanions.Add(Terminal::CompanionRecord(*companion));
  });
  for (const auto& fellow : player.FellowInventory()->Fellows())
    family.FamilyFellows.Add({.ClassId = fellow->ClassId(), .Exp = fellow->Exp(), .Rank = fellow->Rank(), .Stamina = fellow->Stamina()});
  for (const auto& [handle, item] : player.FamilyStorage()->GetItems()) {
    DbItemObject& record = family.FamilyStorage.Add(Terminal::ItemRecord(*item));
    for (const auto& [guid, classId, level] : item->Cards()) record.Cards.Add({guid, classId, level});
  }
  for (const auto& [classId, achievement] : player.Achievement()->Achievements())
    family.Achievements.Add({.ClassId = classId, .Value = achievement.Value});
  return Terminal::ListHoldings(family);
}

std::string HoldingsInService(const Play& play) {
  return play.Service->With("me", [](LocalServices::Account& account) {
    FamilyLoadInfo family = account.Family;
    family.Player = Ref<PcLoadInfo>::New(account.Player());
    return Terminal::ListHoldings(family);
  });
}

void SaveAll(Play& play) {
  play->Await("save", FieldObjectTravel::SaveAll(ZonePlayer(play)));
  play->Run(0.1);  // the client hears of it
}

}  // namespace Tests
