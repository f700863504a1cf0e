// Commands that change the operator's family.
#include <algorithm>
#include <limits>

#include "data/IES/IESTableManager.h"
#include "rules/PureFormula/IESCache.h"
#include "rules/ServiceCommon/Services.h"
#include "services/WebGameService/Family.h"
#include "services/WebGameService/Partners.h"
#include "services/WebGameService/StoredFamily.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Console/Cheats.h"
#include "zone/Contracts/Scripting/IVidaruScript.h"
#include "zone/Items/CompanionInstance.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Items/FellowInstance.h"
#include "zone/Items/FocCraftInventory.h"
#include "zone/Items/FocFamilyBuffInventory.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/VidaruInstance.h"

namespace ZoneServerLib::Cheats {

using namespace Components::Family;
using namespace WebGameService::Contracts::Models::Persistency;
using Components::Basic::FocCraftInventory;
using IES::IESTableManager::GetByCategory;
using IES::IESTableManager::GetClass;
using IES::IESTableManager::GetTable;
using WebGameService::Contracts::FellowData;

// Family items.

static void UpdateFamilyItems(FieldObject&, FocFamilyItems& self, const CheatAnswer& answer) {
  // Takes the counts from the answer's objects, not from the operator's words, so one handler
  // serves adding and removing. An object without a StackCount is passed on with 0.
  Seq<DbFamilyItem> items{empty};
  for (const auto& object : answer.Objs) items.Add({object.ClassId, object.GetOrDefault("StackCount", 0)});
  self.Update(items);
}
CHEAT(createfamilyitem) { Ask<FocFamilyItems>(fo, line, Always, UpdateFamilyItems); }
CHEAT(removefamilyitem) { Ask<FocFamilyItems>(fo, line, Always, UpdateFamilyItems); }
CHEAT(removeallfamilyitem) { Ask<FocFamilyItems>(fo, line, IfSuccess, UpdateFamilyItems); }

// Records, buffs, furniture.

PASSED_ON(family_login_reset);
PASSED_ON(creatallfurniture);
ANSWER(family_restpoint_set, IfSuccess, FamilyProperty) { self.SetFamilyPropertySync("RestPoint", answer.Item); }
ANSWER(family_buff_clear, IfSuccess, FocFamilyBuffInventory) { self.Clear(); }
CHEAT(addfamilybuff) {
  // Words[0] is the command itself, so fewer than two words means that no id was given.
  if (line.Words.size() < 2) return;
  Ask<FocFamilyBuffInventory>(fo, line, IfSuccess,
                              [id = line.Int(1)](FieldObject&, FocFamilyBuffInventory& self, const CheatAnswer& answer) {
                                // The handler has its own copy of the id, so it doesn't need the
                                // line any more when the answer arrives. An id without a
                                // FamilyBuff row is logged and adds nothing.
                                if (!GetClass("FamilyBuff", id))
                                  return Logger::Log::Error("CheatHandlerModule", "addFamilyBuff error - not found buffId : {0}", id);
                                FamilyBuffData buff;
                                buff.ClassId = id;
                                buff.RemainTimeSec = answer.Item;
                                self.AddBuff(buff);
                              });
}

// Level, properties, money.

static void SendFamilyPoint(FieldObject& fo, int32_t points) {
  // The value goes out unsigned, so the points must not be negative: -1 would become
  // 18446744073709551615.
  Packet::Message::PKS_ZC_FAMILY_PROPERTY_CHANGE change;
  change.Key = decltype(change.Key)::FAMILY_POINT;
  change.Value = static_cast<uint64_t>(points);
  fo.SendPacket(change);
}
CHEAT(familylevelup) {
  line.MustInt(1);
  Ask<FamilyProperty>(fo, line, Always, [](FieldObject& owner, FamilyProperty& self, const CheatAnswer& answer) {
    if (!answer.IsSuccess && answer.Item == 0) return;  // a refusal carries no sum
    // The same sum goes to the client and to SetLevel. A failed answer whose sum isn't 0 gets here
    // too.
    SendFamilyPoint(owner, answer.Item);
    self.SetLevel(owner.Buffs(), answer.Item, true);
    self.SetUnlock(answer.Items);
  });
}
CHEAT(familyproperty) {
  const Str name = line.MustText(1);
  const int32_t value = line.MustInt(2);
  // Name and value are copied into the handler, which stores what the operator typed and ignores
  // the answer.
  Ask<FamilyProperty>(fo, line, Always, [=](FieldObject&, FamilyProperty& self, const CheatAnswer&) {
    Dict<Str, int32_t> props{empty};
    props.Set(name, value);
    self.LoadProperty(props, false);
  });
}
ANSWER(familylevelreset, IfSuccess, FamilyProperty) {
  SendFamilyPoint(fo, 0);
  self.SetLevel(fo.Buffs(), 0, false);
}
ANSWER(addfamilyproperty, IfSuccess, FamilyProperty) {
  const Str name = line.Text(1);
  const int32_t value = line.MustInt(2);
  auto cash = fo.FamilyCash();
  // TP and BonusTP belong to the cash record; any other name goes to the family's properties with
  // the value as typed.
  if (name != "TP" && name != "BonusTP") return self.SetFamilyPropertySync(name, value);
  if (!cash) return;
  // Changes one field of a copy and stores the whole record, so the rest stays. With TP 100 and
  // BonusTP 20, adding 50 to TP stores 150 and 20.
  ServiceCommon::CashSimpleInfo now = cash->Cash();
  (name == "TP" ? now.TP : now.BonusTP) += value;
  fo.SetCash(now);
}
ANSWER(resetfamilycash, IfSuccess, FocFamilyCash) { fo.SetCash({}); }
ANSWER(addgamemoney, Always, FocFamilyCash) {
  // Item is the new balance, not an increase. A failed answer with 0 is ignored, or it would wipe
  // the money; a successful one with 0 does set it to 0.
  if (answer.IsSuccess || answer.Item != 0) fo.SetGameMoney(answer.Item);
}

// Fellows.

static FellowData NewFellow(int32_t classId) { return {.ClassId = classId, .Level = 1, .Rank = 1, .Stamina = 200}; }

CHEAT(fellowlevelup) {
  auto fellows = fo.FellowInventory();
  // Each missing piece ends the command: without an equipped fellow or an argument, levels is 0,
  // and anything below 1 gives no row.
  const auto fellow = fellows && line.Words.size() > 1 ? fellows->EquipFellow() : nullptr;
  const int32_t levels = fellow ? line.MustInt(1) : 0;
  const auto row = levels < 1 ? nullptr : GetClass("Fellow", fellow->ClassId());
  if (!row) return;
  const int32_t level = std::min(fellow->Level() + levels, row->GetIntOrDefault("MaxLevel", PureFormula::IESCache::Fellow().MaxLevel));
  // Row n of Exp holds the total at which level n + 1 begins. From level 5 with 3 levels the goal
  // is 8, so row 7 is read and the fellow gets what it lacks to that total.
  if (const auto exp = GetClass("Exp", level - 1)) fellow->OnAddExp(exp->GetIntOrDefault("FellowExp") - fellow->Exp(), "OnAddExp");
}
CHEAT(setfellowexp99) {
  auto fellows = fo.FellowInventory();
  const auto fellow = fellows ? fellows->EquipFellow() : nullptr;
  // Levels above 50 read row 50.
  const auto row = fellow ? GetClass("Exp", std::min(fellow->Level(), 50)) : nullptr;
  if (!row || !fo.IsAlive()) return;
  // One short of the next level: with 1000 in the row and 400 owned, 599 are added. The sum is
  // made in 64 bits, so that a total too large for 32 is dropped before the cast.
  const int64_t exp = row->GetLongOrDefault("FellowExp") - 1;
  if (exp <= std::numeric_limits<int32_t>::max()) fellow->OnAddExp(static_cast<int32_t>(exp) - fellow->Exp(), "OnAddExp");
}
CHEAT(fellowcleanup) {
  auto fellows = fo.FellowInventory();
  if (!fellows) return;
  // An equipped fellow is put away before the list is cleared. With none, a finished promise takes
  // the same path.
  const auto gone = fellows->EquipFellow() ? fellows->Unsummon(FocFamilyFellowInventory::UnsummonType::Cheat) : Promise<>::Resolved();
  // Holds the player weakly, as they may leave before the fellow is put away; then nothing is
  // asked. If putting it away fails, the empty Catch ends the command and the list stays.
  gone.Then([player = fo.weak_from_this(), command = line.Command] {
        const auto owner = player.lock();
        if (owner && owner->Client())
          Ask<FocFamilyFellowInventory>(*owner, {command, {}}, Always, [](auto&, FocFamilyFellowInventory& self, auto&) { self.Clear(); });
      })
      .Catch([](const std::exception&) {});
}
CHEAT(fellowadd) {
  const auto row = GetClass("Fellow", line.Int(1));
  if (!row) return;
  Ask<FocFamilyFellowInventory>(fo, line, IfSuccess,
                                [id = row->ClassId()](auto&, FocFamilyFellowInventory& self, auto&) { self.Add({NewFellow(id)}); });
}
ANSWER(fellowaddall, IfSuccess, FocFamilyFellowInventory) {
  // The list comes from the Fellow table, without the rows of category Extends, and not from the
  // answer, which only has to be a success.
  Seq<FellowData> all{empty};
  for (const auto& row : GetTable("Fellow")->Rows())
    if (row->Category() != "Extends") all.Add(NewFellow(row->ClassId()));
  self.Add(all);
}

// Companions.

ANSWER(createcompanion, Always, FocFamilyCompanions) {
  Seq<DbCompanionInfo> companions{empty};
  for (const auto& object : answer.Objs) companions.Add(DbCompanionInfo(object));
  if (!companions.empty()) self.Add(companions);
}
CHEAT(removecompanion) {
  const int32_t handle = line.MustInt(1);
  auto companions = fo.FamilyCompanions();
  const auto companion = companions ? companions->Find(handle) : nullptr;
  if (!companion) return;
  // The operator names a companion by handle, but the request names it by class id, so the line is
  // rebuilt. The handle is kept for the removal here.
  Ask<FocFamilyCompanions>(fo, {line.Command, {line.Command, Format("{0}", companion->ClassId())}}, Always,
                           [handle](auto&, FocFamilyCompanions& self, auto&) { self.Remove(handle); });
}
CHEAT(cleanupcompanion) {
  Ask<FocFamilyCompanions>(fo, {line.Command, {}}, IfSuccess, [](auto&, FocFamilyCompanions& self, auto&) { self.CleanUpCompanions(); });
}

// Kupoles.

static void UpdateVidarus(FieldObject&, FocFamilyVidarus& self, const CheatAnswer& answer) {
  Seq<DbFamilyVidaru> changed{empty};
  for (const auto& object : answer.Objs) changed.Add({object.ClassId, object.GetOrDefault("Exp", 0), object.GetOrDefault("Rank", 0)});
  self.Update(changed);
}
CHEAT(createkupole) { Ask<FocFamilyVidarus>(fo, {line.Command, {line.Command, line.Text(1), line.Text(2)}}, Always, UpdateVidarus); }
CHEAT(addallkupole) { Ask<FocFamilyVidarus>(fo, {line.Command, {line.Command}}, Always, UpdateVidarus); }
CHEAT(cleanupkupole) {
  Ask<FocFamilyVidarus>(fo, {line.Command, {}}, Always, [](auto&, FocFamilyVidarus& self, auto&) { self.Cheat_CleanUpVidaru(); });
}
CHEAT(removekupolecooldown) {
  // Goes through the table's rows and not the player's buffs, so that removing a buff doesn't
  // disturb the loop.
  if (auto buffs = fo.Buffs())
    for (const auto& row : GetByCategory("Buff", "VidaruBuff_CoolDown"))
      if (buffs->HasBuff(row->ClassId())) buffs->RemoveBuff(row->ClassName());
  auto vidarus = fo.VidaruInventory();
  const auto worn = vidarus ? vidarus->EquipVidaru() : nullptr;
  // The script of the equipped kupole is reset apart from the buffs. The cast is unchecked: what
  // is equipped must be a VidaruInstance.
  if (const auto script = worn ? static_cast<VidaruInstance&>(*worn).Script() : nullptr) script->ResetRemainCoolDown();
}
CHEAT(requestkupoleemotion) {
  const int32_t id = line.MustInt(1);
  if (auto vidarus = fo.VidaruInventory()) vidarus->Cheat_SyncVidaruAction(id);
}

// Recipes.

CHEAT(learncraft) {
  const int32_t id = line.Int(1);
  if (!GetClass("CraftCategory", id)) return;
  Ask<FocCraftInventory>(fo, line, IfSuccess, [id](auto&, FocCraftInventory& self, auto&) { self.AddRecipe(Seq<int32_t>{id}); });
}
ANSWER(learnallrecipe, Always, FocCraftInventory) {
  // Unlocks crafting and learns each row of the table, whatever the answer says.
  fo.Set("Unlock_Craft", 1);
  Seq<int32_t> all{empty};
  for (const auto& row : GetTable("CraftCategory")->Rows()) all.Add(row->ClassId());
  self.AddRecipe(all);
}
ANSWER(craft_delete_all, IfSuccess, FocCraftInventory) { self.ClearRecipe(); }

}  // namespace ZoneServerLib::Cheats
