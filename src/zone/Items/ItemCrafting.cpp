// Items made from materials.
#include <algorithm>

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "services/WebGameService/Items.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Crafting.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FocCraftInventory.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/NumberedNames.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Quests/FocMasterAchievement.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"
#include "zone/Quests/ProgressCheckerCommon.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;

// The first of the quests that is under way, main quests before sub-quests. 0 if none is.
static int32_t RunningQuest(FieldObject& player, const Seq<Str>& quests) {
  // Generic, so that one search serves both the main quests and the sub-quests. A player without
  // the component, or a quest without a checker or class, counts as not running.
  const auto find = [&](auto among) {
    for (const Str& name : quests) {
      const Ptr<ProgressCheckerCommon> checker = among ? among->GetProgressChecker(name) : Ptr<ProgressCheckerCommon>();
      if (checker && checker->IES() && checker->IES()->GetBaseClass()) return checker->IES()->GetBaseClass()->ClassId();
    }
    return 0;
  };
  // Class id 0 stands for none here, which is why a 0 from the main quests leads on to the
  // sub-quests.
  const int32_t main = find(player.QuestMain());
  return main ? main : find(player.QuestSub());
}

// The counts of materials, by class, for that many crafts.
static OrderedMap<Str, int64_t> MaterialsOf(const IESClass& craft, int32_t count) {
  // The numbered columns are read from 1 up to the first number that is missing, so a gap ends the
  // list.
  static NumberedNames names("Material"), counts("Material", "Count");
  // Several columns may name the same class, so their counts are added up: 2 and 3 of one class
  // for 4 crafts make 8 + 12 = 20. The sums have 64 bits, because a count times a number of crafts
  // can exceed 32.
  OrderedMap<Str, int64_t> needs;
  for (size_t n = 1; craft.ContainsKey(names[n]); ++n)
    needs[craft.GetStringOrDefault(names[n])] += int64_t{count} * craft.GetIntOrDefault(counts[n]);
  return needs;
}

// Takes over what the service has made of the materials, and tells of it.
static PKS_ZC_ITEM_CRAFT_RESULT TakeCrafted(FocItemInventory& self, int32_t craftId, const Web::CharItemCraft::Response& answer) {
  // Runs after the service has accepted the craft, so nothing is refused any more. The bag, the
  // money and the job experience are brought in line with the answer.
  FieldObject& player = *self.Parent();
  PKS_ZC_ITEM_CRAFT_RESULT packet;
  packet.result = PKS_ZC_ITEM_CRAFT_RESULT::RESULT::SUCCESS;
  packet.CraftId = craftId;
  if (auto recipes = player.CraftInventory()) recipes->UpdateRecipe(craftId, false);

  // Called once per crafted piece, whether it is a new item or part of a grown stack. Quests,
  // achievements and the packet's list thus count pieces rather than stacks.
  const auto crafted = [&](const ItemPtr& item) {
    NotifyItemCraftedMessage message;
    message.ClassNameOfTarget = item->ClassName();
    player.OnReceiveQuestMsg(item.get(), QuestMsg::NotifyItemCrafted, &message);
    if (auto achievements = player.Achievement()) achievements->UpdateCraftAchievement(item->ExtendType());
    PKS_ZC_ITEM_CRAFT_RESULT::CraftItem entry;
    entry.classId = item->ClassId();
    entry.handle = item->Handle();
    packet.itemList.Add(entry);
  };
  for (const DbItemObject& stored : answer.CreatedResultItems) {
    const ItemPtr item = ItemFactory::LoadInstance(*self.GetEngine(), stored);
    if (!item) continue;
    // The service has stored this item already, hence no saving here.
    self.AddItem(item, {.Save = false, .SendOnAddedMessageToFoc = true});
    crafted(item);
    if (auto achievements = player.MasterAchievement()) achievements->UpdateRequest("ItemCraft", 1);
  }
  for (const auto& [guid, total] : answer.UpdatedResultItems) {
    const ItemPtr item = self.GetByGuid(guid);
    if (!item) continue;
    // The answer gives the new total of the stack, so the old count has to be read before it is
    // overwritten. From 4 to 7 the loop below reports 3 pieces, all with the same handle.
    const int32_t before = item->StackCount();
    self.SetStackCountByWeb(item, total);
    for (int32_t i = before; i < item->StackCount(); ++i) crafted(item);
  }
  // These are the counts that remain, not the ones used. A stack with 0 left is removed, and a
  // guid that isn't in the bag is logged without stopping the others.
  for (const auto& [guid, left] : answer.ResultMatCounts) {
    const ItemPtr item = self.GetByGuid(guid);
    if (!item) {
      Logger::Log::Error(FocItemInventory::kLogger,
                         "재료 아이템이 일치하지 않습니다. {0}. The service has used an item that isn't in the bag.", guid);
    } else if (left != 0) {
      self.SetStackCountByWeb(item, left);
    } else {
      self.RemoveItem(item, false, true);
    }
  }
  player.SetGameMoney(answer.GameMoney);
  const auto job = player.CurrentJob();
  // -1 means that the answer carries no job experience. An unchanged value isn't synchronized
  // again.
  if (answer.CurrentJobExp != -1 && job && job->JobExp() != answer.CurrentJobExp)
    player.JobInventory()->SyncJobExpByWeb(static_cast<int32_t>(answer.CurrentJobExp));
  self.ReflectionItems(answer.CreatedRewardItems, answer.UpdatedRewardItems, true);
  if (answer.FirstReward) {
    packet.FirstReward = true;
    packet.FirstRewardJobExp = answer.FirstRewardJobExp;
    packet.FirstRewardItems = answer.FirstRewardItems;
  }
  return packet;
}

// Checks the request against what the player holds, then lets the service do the craft. The bag
// and the money change in TakeCrafted, after a successful answer. The checks here spare the
// service requests that are bound to fail, but its own result can still be a refusal.
void FocItemInventory::CraftItemByWeb(int32_t craftId, int32_t count) {
  using Code = PKS_ZC_ITEM_CRAFT_RESULT::RESULT;
  using Response = Web::CharItemCraft::Response;
  const auto result = [](Code code) {
    PKS_ZC_ITEM_CRAFT_RESULT packet;
    packet.result = code;
    return packet;
  };
  if (IsRunning(Kind::Craft, "CraftItemByWeb")) return Reply(result(Code::DUPLICATED_REQUEST));
  if (count < 1) {
    Logger::Log::Warn(kLogger, "CraftItemByWeb - craftCount must be '1'");
    // A count below 1 becomes a single craft. With 0 or a negative count the price and the needs
    // would not be above 0 either, and the checks below would pass without any payment.
    count = 1;
  }
  const auto craft = IES::IESTableManager::GetClass("Craft", craftId);
  // 64 bits, since the cost times the count can exceed 32.
  int64_t price = 0;
  // -1 goes to the service when the craft asks for no quest. 0, in contrast, means that one is
  // required and none is running, which is refused.
  int32_t questId = -1;
  std::vector<ItemPtr> materials;

  // Besides giving the code, this fills in price, questId and materials, which the request below
  // needs. The order of the checks decides which code is reported when several things are missing.
  const auto check = [&] {
    if (!craft) return Code::FAILED_UNKNOWN;
    price = int64_t{count} * craft->GetIntOrDefault("CostGameMoney");
    if (Parent()->GameMoney() < price) return Code::FAILED_NOTENOUGH_GOLD;
    if (craft->ContainsKey("ReqQuest")) {
      questId = RunningQuest(*Parent(), IES::GetStringArray(*craft, "ReqQuest"));
      if (questId == 0) return Code::FAILED_NO_REQQUEST;
    }
    for (const auto& [className, need] : MaterialsOf(*craft, count)) {
      int64_t held = 0;
      // Stacks with an open request are left out, because their counts may still change.
      for (const ItemPtr& item : FindItemsByClassName(className, [](ItemInstance& item) { return !item.IsAwaitWebResponse(); })) {
        held += item->StackCount();
        // All free stacks of the class are collected, even beyond the need. For a need of 5 with
        // stacks of 3, 4 and 10, all three are taken into the request's hold.
        materials.push_back(item);
      }
      if (held < need) return Code::FAILED_NOTENOUGH_MATERIAL;
    }
    return Code::SUCCESS;
  };
  if (const Code code = check(); code != Code::SUCCESS) return Reply(result(code));

  // The answer comes after this method has returned, so the functions passed here capture by value
  // and get the inventory as `self`.
  Confirm(
      Kind::Craft, Things(materials.begin(), materials.end()), StorePayment(materials, price), "{0} CraftItemByWeb Error {1}",
      result(Code::FAILED_UNKNOWN),
      [=, name = craft->ClassName()](IPersistencyClient& to) {
        // The request names the craft and the number, not the stacks. Which stacks were used is
        // learned from the answer, in ResultMatCounts.
        return to.Send(Web::CharItemCraft{name, questId, count}, kNoResult);
      },
      [=](FocItemInventory& self, const Response& answer) {
        using enum Response::ResultCode;
        // On a refusal the bag stays as it is. Results without a counterpart in the packet become
        // FAILED_UNKNOWN.
        if (answer.Result != Success)
          return result(Translate({{FailedNotEnoughMaterial, Code::FAILED_NOTENOUGH_MATERIAL},
                                   {FailedNotEnoughGold, Code::FAILED_NOTENOUGH_GOLD},
                                   {FailedNoRequest, Code::FAILED_NO_REQQUEST}},
                                  answer.Result, Code::FAILED_UNKNOWN));
        return TakeCrafted(self, craftId, answer);
      });
}

}  // namespace ZoneServerLib::Components::Basic
