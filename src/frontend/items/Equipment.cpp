/*
 * Fills the panel of worn items and carries out what is done with the item touched: wearing,
 * selling, taking apart, using. The constructor ties the actions of the info panel and the sell
 * popup to methods here. Wearing and using fetch the item afresh through Target, ask or refuse
 * where needed, and then send a request. Use goes on after sending: WaitItemUserItem polls the
 * shared itemState until the answer has come or the wait is over.
 */
#include "frontend/items/Equipment.h"

#include <algorithm>

#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/items/BindOn.h"
#include "frontend/items/EquipPlaces.h"
#include "frontend/items/ItemInfo.h"
#include "frontend/items/ItemState.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "frontend/kit/Wait.h"
#include "frontend/sound/SoundManager.h"

namespace ViewModel {

using ClientLib::ItemInstance;
using Purpose = ItemSellPopupViewModel::Purpose;

// True if wearing the item would bind it now. A family item that already has BindOnFamily gives
// false, as there is nothing left to bind; so does one whose BindWay isn't equip.
bool WillBeBound(const ItemInstance& item) {
  const Str type = item.GetStringOrDefault("BindType");
  if (type.empty() || item.GetStringOrDefault("BindWay") != "equip") return false;
  return !(type == "family" && item.GetBoolOrDefault("BindOnFamily")) && !(type == "character" && item.GetBoolOrDefault("BindOnChar"));
}

CharacterEquipViewModel::CharacterEquipViewModel(InventoryViewModel& inventory)
    : PanelViewModel(inventory), ItemInfoVM(ItemInfoVM.New()), ItemSellPopupVm(ItemSellPopupVm.New()) {
  ItemInfoVM->Actions = {.Equip = IfAlive([this] { EquipItem(); }),
                         .UnEquip = IfAlive([this] { UnEquipItem(); }),
                         .Sell = IfAlive([this] { OpenSellPopup(Purpose::Sell); }),
                         .Disassemble = IfAlive([this] { OpenSellPopup(Purpose::Recycle); }),
                         .Use = IfAlive([this] { UseItem(false); }),
                         .UseAll = IfAlive([this] { UseItem(true); }),
                         .UseBundle = IfAlive([this] { UseItem(true); }),
                         .Close = IfAlive([this] { OpenItemInfo(false); })};
  ItemSellPopupVm->SellAction = IfAlive([this] { SellItem(); });
  ItemSellPopupVm->RecycleAction = IfAlive([this] { Disassemble(); });
  ItemSellPopupVm->CloseAction = IfAlive([this] { OpenItemSellPopup(Purpose::None); });
}
CharacterEquipViewModel::~CharacterEquipViewModel() = default;

// The worn items.

void CharacterEquipViewModel::ChangeEquipCategory(ViewModel::EquipType type) {
  EquipType(type);
  UpdateEquipSlots();
}
void CharacterEquipViewModel::UpdateEquipSlots() {
  const bool isCostume = EquipType() == EquipType::Costume;
  Seq<Ref<IconViewModel>> icons{empty};
  for (const EquipPlace& place : kEquipPlaces) {
    // Each pass adds an icon, so the count so far is the place's number: the fourth place, Pants,
    // looks in slot 3, and among costumes in 105.
    const int32_t slot = isCostume ? place.CostumeSlot : static_cast<int32_t>(icons.size());
    const int32_t* handle = client().Character->EquipSlots().Find(slot);
    const auto& icon = icons.Add(Ref<IconViewModel>::New(handle ? client().ItemInventory->FindByHandle(*handle) : nullptr));
    icon->BgSprite(isCostume ? place.EmptyCostume : place.Empty);
    // Reached both when the slot is free and when its handle isn't found in the bag; the picture
    // set above then stands for the place.
    if (!icon->ItemInstance) {
      icon->Empty(true);
      continue;
    }
    icon->SetByItemInstance(false);
    icon->ClickCommand = ItemInfoCommand(Inventory);
  }
  EquipSlots(icons);
}

void CharacterEquipViewModel::UpdateCharacterStatus() {
  const auto& player = client().Player;
  if (!player) return;
  OverAll(player->GetIntOrDefault("OverAllPoint"));
  AttackPower(player->GetIntOrDefault("AttackPower"));
  Defense(player->GetIntOrDefault("Defense"));
  MaxHp(player->GetIntOrDefault("MaxHP"));
  MaxMp(player->GetIntOrDefault("MaxMP"));
  CharacterName(player->Name);
  CharacterLevel(Format("Lv. {0}", player->Level()));
  const int32_t id = player->GetIntOrDefault("CharacterTitle");
  const auto title = id ? IES::IESTableManager::GetClass("CharacterTitle", id) : nullptr;
  CharacterTitle(title ? IES::GetName(*title) : Text(530));
}

// Panels over this one.

void CharacterEquipViewModel::OpenItemInfo(bool isOpen) {
  // Looks at the old flag before it is overwritten, so the target is dropped when the panel really
  // was open and not on a repeated close.
  if (!isOpen && isInfoOpen_) Inventory.DropTarget(false);
  isInfoOpen_ = isOpen;
  if (isOpen) isSheetOpen_ = false;
  if (isOpen) TargetChoiceItem(nullptr);  // a box lay over the item touched before
  OnPropertyChanged("OpenItemInfo");
}
void CharacterEquipViewModel::OpenCharacterInfo(bool isOpen) {
  // Info and sheet take turns: opening one closes the other, and both tell of it under the one
  // name OpenItemInfo.
  if (isOpen && isInfoOpen_) OpenItemInfo(false);
  isSheetOpen_ = isOpen;
  OnPropertyChanged("OpenItemInfo");
}
void CharacterEquipViewModel::OpenSellPopup(Purpose purpose) {
  const auto item = Target();
  if (!item) return;
  ItemSellPopupVm->SetTarget(item, purpose);
  OpenItemSellPopup(purpose);
}
void CharacterEquipViewModel::ClosePopup() {
  // Cleared before OpenItemInfo sends its notice, so a listener finds both panels closed.
  isSheetOpen_ = false;
  OpenItemInfo(false);
  OpenItemSellPopup(Purpose::None);
  TargetChoiceItem(nullptr);
}
bool CharacterEquipViewModel::CloseTop() {
  // One layer goes per call, the topmost first; false means that none was open.
  if (TargetChoiceItem()) return TargetChoiceItem(nullptr), true;
  if (OpenItemSellPopup() != Purpose::None) return OpenItemSellPopup(Purpose::None), true;
  if (isSheetOpen_) return OpenCharacterInfo(false), true;
  if (isInfoOpen_) return OpenItemInfo(false), true;
  return false;
}

// Actions on the target item.

// As the bag has it now; the family's items have no other instance.
Ref<ItemInstance> CharacterEquipViewModel::Target() const {
  const auto& item = ItemInfoVM->TargetItemInstance();
  // The lookup gives null once the bag no longer has the item, so callers check the result.
  return !item || item->IdSpace() == "FamilyItem" ? item : client().ItemInventory->FindByHandle(item->Handle);
}

void CharacterEquipViewModel::EquipItem() {
  const auto item = Target();
  if (!item) return;
  // Equip fetches the target again, since the bag may change while the question is open.
  if (!WillBeBound(*item)) return Equip();
  const Str kind = item->GetBoolOrDefault("BindLock") ? Str(Format("[FF0000]{0}[-]", Text(1776))) : Text(1386);
  Ask(Format("{0}\n{1}", Text(1471, kind), Text(1215)), Text(1217), [this] { Equip(); });
}

void CharacterEquipViewModel::Equip() {
  const auto item = Target();
  if (!item) return;
  // For a range from 6 to 7 with neither free, this gives -1 and the slot becomes 6.
  int32_t slot = client().Character->FreeSlotFor(item);
  if (slot == -1) slot = item->EquipSlotRange.min;  // takes the place of what is worn there
  // Takes handle and slot by value: it may run after an answer, when the locals are gone, and must
  // use the slot for which the check below was made.
  const auto equip = [this, handle = item->Handle, slot] {
    ReqZoneItemEquip(client(), handle, slot);
    ClosePopup();
  };
  // A card works once, however many of them are worn.
  for (const auto& [other, handle] : client().Character->EquipSlots()) {
    // What is in the chosen slot comes off, so its cards don't count against those of the new
    // item.
    const auto worn = other == slot ? nullptr : client().ItemInventory->FindByHandle(handle);
    if (worn && std::ranges::any_of(worn->Cards, [&](const auto& card) { return item->ExistsCard(card.ClassId); }))
      return Ask(Text(1246), Text(1217), equip);
  }
  equip();
}

void CharacterEquipViewModel::UnEquipItem() {
  const auto item = Target();
  const int32_t slot = item ? client().Character->SlotOf(item) : -1;
  if (slot == -1) return;
  ReqZoneItemUnEquip(client(), slot);
  ClosePopup();
}

// Not to be taken back, so it is asked once more what was improved or is rare.
void CharacterEquipViewModel::IfNotPrecious(int32_t yes, Func<void()> action) {
  const auto& item = ItemSellPopupVm->TargetItemInstance();
  if (!item) return;
  // An item of level 1 and grade 3 without improvements goes unasked; grade 4, a +1 or a single
  // card brings the question.
  const bool isPrecious = item->Level() > 1 || item->GetIntOrDefault("Reinforce") > 0 || item->GetIntOrDefault("Grade") > 3 ||
                          !item->Cards.empty() || item->GetIntOrDefault("TranscendenceValue") > 1;
  if (!isPrecious) return action();
  Ask(Format("{0}\n{1}", Text(1738), Text(1739)), Text(yes), action);
}
void CharacterEquipViewModel::SellItem() {
  IfNotPrecious(1248, [this] {
    ItemSellPopupVm->Sell();
    ClosePopup();
  });
}
void CharacterEquipViewModel::Disassemble() {
  IfNotPrecious(1740, [this] {
    ItemSellPopupVm->Recycle();
    ClosePopup();
  });
}

// Use.

bool CharacterEquipViewModel::UseFamilyItem(const ItemInstance& item, bool isUseAll) {
  // False leaves the item to UseItem; true means it was dealt with here, even if that was a
  // refusal.
  if (item.IdSpace() != "FamilyItem") return false;
  const auto& buffs = client().Player->BuffList;
  if (item.Category() == "FamilyFood" && std::ranges::any_of(buffs, [](const auto& buff) { return buff->Category() == "FoodBuff"; }))
    return Warn(Text(2120)), true;
  const int32_t most = item.GetIntOrDefault("UseBundleCount"), held = client().FamilyData->FamilyItems->GetCount(item.ClassId());
  const bool isBundle = isUseAll && most > 1 && held > 1 && item.GetBoolOrDefault("EnableUseBundle");
  // With a bundle of 10, someone holding 25 uses 10 and someone holding 7 uses 7; if a condition
  // above fails, it is 1.
  ReqZoneFamilyItemUse(client(), item.ClassId(), isBundle ? std::min(held, most) : 1);
  return true;
}

void CharacterEquipViewModel::UseItem(bool isUseAll) {
  const auto item = Target();
  const auto& player = client().Player;
  if (!item || !player || UseFamilyItem(*item, isUseAll)) return;
  const Str group = item->GetStringOrDefault("Group"), kind = item->GetStringOrDefault("SubCategory");
  if (group == "BindUnlock") return ShowBindUnlock(item->Handle);
  if (kind == "HealingPotion" && player->HP() >= player->MaxHP()) return Confirm(Text(426));
  // A potion of these kinds must match the player's MPPotionCategory and is refused while MP is
  // full; other kinds pass the loop untouched.
  for (const char* mana : {"SPPotion", "FuryPotion", "ManaPotion", "ConcentratePotion", "DivinePowerPotion"}) {
    if (kind != mana) continue;
    if (player->GetStringOrDefault("MPPotionCategory") != kind) return Confirm(Text(1372));
    if (player->MP() >= player->MaxMP()) return Confirm(Text(1371));
  }
  if (const Str sound = item->GetStringOrDefault("UseSound"); !sound.empty()) SOUND::PlayPelbrinSound(sound);
  if (group == "Box") {
    const Str base = item->GetStringOrDefault("Extend");
    // These two boxes are handed to a property of their own, and no use is sent from here.
    if (base == "Box_FellowRecruitment") return TargetFellowRecruitItem(item);
    if (base == "Box_Choice") return TargetChoiceItem(item);
  }

  // Reset before sending, or an answer to an earlier use would be taken for this one's.
  itemState().IsSucceedUsedItem = false;
  itemState().ItemUseResponse = ITEM_USE_RESULT::FAILED;
  ClientLib::ItemInventory& bag = *client().ItemInventory;
  if (group == "Box") {
    // A false from the bag ends the use with a message, and the wait below isn't started.
    if (isUseAll ? !bag.UseItemBoxAll(item) : !bag.UseItemBox(item, nullptr)) return Toast(Text(isUseAll ? 2029 : 430));
  } else if (isUseAll ? !bag.UseConsumeItemAll(item) : !bag.UseConsumeItem(item)) {
    return Toast(Text(430));
  }
  WaitItemUserItem(0);
}

// Counts a frame for each look, so a slow device waits longer.
void CharacterEquipViewModel::WaitItemUserItem(float waited) {
  // Reads the flag and clears it in one step, so an answer is used once. While it is off, the next
  // look is set for 0.1 seconds later, yet waited grows by the length of one frame: at 60 frames a
  // second about 0.017, which passes the limit of 2 after some 120 looks, and at 20 frames 0.05,
  // after some 40.
  if (!std::exchange(itemState().IsSucceedUsedItem, false)) {
    if (waited > 2) {
      Logger::Log::Error("Item", "Use Item Error. Don't Received Use Succeed Msg");
      return Confirm(Text(1334));
    }
    WaitFor(0.1f).Then(IfAlive([this, waited = waited + engine::Time::unscaledDeltaTime()] { WaitItemUserItem(waited); }));
    return;
  }
  using enum ITEM_USE_RESULT;
  const auto result = std::exchange(itemState().ItemUseResponse, FAILED);
  if (result != SUCCESS) return Logger::Log::Error("Item", "Use Item Error. Result : {0}", EnumName(result));  // he was told why
  Toast(Text(429), 1);
  // If some of the stack is left, the info shows it as it now is; once used up, the item isn't
  // found and the panels close.
  if (const auto item = Target()) {
    ItemInfoVM->SetItemInfo(item);
  } else {
    ClosePopup();
  }
}

}  // namespace ViewModel
