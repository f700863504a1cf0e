/*
 * Keeps family items as counts per class id and lets a player use, sell or otherwise spend them.
 * Load rebuilds the list and Update applies new counts; both put the counts into changed_, which
 * the next OnUpdate sends as one packet. Use checks a request locally and asks the persistency
 * service; money, inventory and counts follow its answer, and the counts go back through Update. A
 * script named by the item's data row decides whether the item can be used and what its use does.
 */
#include "zone/Items/FocFamilyItems.h"

#include <algorithm>

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "rules/PureFormula/Availability.h"
#include "services/WebGameService/Progress.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Family.h"
#include "zone/Contracts/Scripting/IFamilyItemScript.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FamilyItem.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Scripting/ScriptProxy.h"

namespace ZoneServerLib {

FamilyItem::FamilyItem(FieldObject& owner, IESClass& row, int32_t stackCount) : owner_(owner), stackCount_(stackCount) {
  IES(Ref<IESObject>::New(&row));
  if (const Str script = row.GetStringOrDefault("Script"); !script.empty())
    script_ = Scripting::NewScript<Scripting::IFamilyItemScript>(*owner.GetEngine(), script);
  if (script_) script_->Self(this);
}
FamilyItem::~FamilyItem() = default;

// An item without a script answers false, so FocFamilyItems::Use stops before any request is sent.
bool FamilyItem::OnPreUse() { return script_ && script_->OnPreUse(); }
void FamilyItem::Use() {
  if (script_) script_->OnUse();
}

}  // namespace ZoneServerLib

namespace ZoneServerLib::Components::Family {

using namespace Packet::Message;
using Web::EFamilyItemContents;

FocFamilyItems::FocFamilyItems() = default;
FocFamilyItems::~FocFamilyItems() = default;

std::shared_ptr<FamilyItem> FocFamilyItems::Make(const DbFamilyItem& info) {
  const auto row = IES::IESTableManager::GetClass("FamilyItem", info.ClassId);
  return row ? std::make_shared<FamilyItem>(*Parent(), *row, info.StackCount) : nullptr;
}

void FocFamilyItems::Load(const Seq<DbFamilyItem>& familyItems) {
  if (familyItems.IsNull()) return;
  const auto client = Parent()->Client();
  const Str family = client ? client->FamilyName() : Str(), character = client ? client->CharacterName : Str();
  Logger::Log::Info(kLogger, "[{0}]{1} -  Load FamilyItems. count:{2}", family, character, familyItems.size());
  items_.clear();
  for (const DbFamilyItem& info : familyItems) {
    if (info.StackCount == 0) continue;
    if (const auto item = Make(info)) {
      items_[info.ClassId] = item;
      // Loaded counts are queued too, since OnUpdate sends nothing but what changed_ holds.
      changed_.Set(info.ClassId, info.StackCount);
    } else {
      Logger::Log::Error(kLogger, "[{0}]{1} - not found family item : {2}", family, character, info.ClassId);
    }
  }
  loaded_ = true;
}

void FocFamilyItems::Update(const Seq<DbFamilyItem>& familyItems) {
  if (familyItems.IsNull()) return;
  for (const DbFamilyItem& info : familyItems) {
    if (info.ClassId == 0) {
      Logger::Log::Error(kLogger, "Invalid Family Item Update Info. Id: {0}, Count: {1}", info.ClassId, info.StackCount);
      continue;
    }
    // Negative counts land here as well. The id still reaches changed_ below, which is how the
    // client learns of the removal.
    if (info.StackCount < 1) {
      Logger::Log::Info(kLogger, "StackCount is 0. Id: {0}, Count: {1}", info.ClassId, info.StackCount);
      items_.Remove(info.ClassId);
    } else if (const auto* held = items_.Find(info.ClassId)) {
      (*held)->StackCount(info.StackCount);
    } else if (const auto item = Make(info)) {
      items_[info.ClassId] = item;
    } else {
      Logger::Log::Error(kLogger, "not found family item : {0}", info.ClassId);
      continue;
    }
    // A later count for the same id replaces the earlier one: 5 and then 3 before the next
    // OnUpdate reach the client as 3.
    changed_.Set(info.ClassId, info.StackCount);
  }
  loaded_ = false;
}

Ptr<FamilyItem> FocFamilyItems::FindFamilyItem(int32_t classId) {
  const auto* item = items_.Find(classId);
  return item ? item->get() : nullptr;
}
Ptr<FamilyItem> FocFamilyItems::FindFamilyItem(std::string_view className) {
  const auto row = IES::IESTableManager::GetClass("FamilyItem", className);
  return row ? FindFamilyItem(row->ClassId()) : nullptr;
}

void FocFamilyItems::OnUpdate(double elapsedTime) {
  if (changed_.empty()) return;
  PKS_ZC_FAMILY_ITEMS packet;
  packet.loaded = loaded_;
  // The exchange leaves an empty dictionary behind, so later calls return early until Load or
  // Update records something.
  packet.classIdCount = std::exchange(changed_, Dict<int32_t, int32_t>(empty));
  Parent()->SendPacket(packet);
}

void FocFamilyItems::Use(EFamilyItemContents type, int32_t classId, int32_t count) {
  const auto* held = items_.Find(classId);
  // Use, sale and the other types share one kind, so a second request is dropped while the first
  // awaits its answer.
  if (IsBusy(Kind::Contents) || !held) return;
  // This copy of the shared pointer goes into the answer handler, so the item outlives its removal
  // from items_ while the request is pending.
  const auto item = *held;
  int32_t n = std::max(1, count);
  if (item->StackCount() < n) return;
  if (type == EFamilyItemContents::Use) {
    if (n > 1 && !item->GetBoolOrDefault("EnableUseBundle")) return;
    // With a UseBundleCount of 5, a request for 10 uses 5 and one for 3 uses 3; a bundle count
    // below 1 cuts it to 1.
    if (n > 1) n = std::min(n, std::max(1, item->GetIntOrDefault("UseBundleCount")));
    // The script is asked last, only when the general rule allows the use.
    if (!PureFormula::FamilyItemUtil::AbleToUse(*item) || !item->OnPreUse()) return;
  }
  if (type == EFamilyItemContents::Sell && !PureFormula::FamilyItemUtil::AbleToSell(*item)) return;

  Confirm(
      Kind::Contents, {}, Promise<>::Resolved(), "OnPacketReceive() - {1}", PKS_ZC_FAMILY_ITEM_CONTENTS(),
      [=](IPersistencyClient& to) {
        return to.Send(Web::FamilyItemContents{type, classId, n});
      },
      [=](FocFamilyItems& self, const Web::FamilyItemContents::Response& answer) {
        PKS_ZC_FAMILY_ITEM_CONTENTS packet;
        if (answer.Error != Web::FamilyItemContents::Response::ErrorCode::Ok) return packet;
        FieldObject& player = *self.Parent();
        // Runs before Update applies the new counts, because Update may take the item out of
        // items_.
        if (type == EFamilyItemContents::Use) item->Use();
        if (answer.CurrentGameMoney) player.SetGameMoney(*answer.CurrentGameMoney);
        self.Update(answer.FamilyItems);
        if (auto items = player.Items()) items->ReflectionItems(answer.CreateItems, answer.UpdateItems, true);
        packet.RewardItems = answer.RewardItems;
        packet.Error = PKS_ZC_FAMILY_ITEM_CONTENTS::EErrorCode::Ok;
        packet.ContentType = static_cast<PKS_ZC_FAMILY_ITEM_CONTENTS::FamilyItemContentType>(type);
        return packet;
      });
}

}  // namespace ZoneServerLib::Components::Family
