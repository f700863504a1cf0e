// What an icon shows: an item, goods, a reward, a recipe, a partner, a monster.
//
//   Rows<UISlot_ItemView> Grid_Rewards;                        // items/ItemView.h
//   Grid_Rewards.Fill(IconsOf(rewards));
//   One<UISlot_ItemView> Slot_Item;
//   Slot_Item->Bind(IconOf(FindRow("Item", "ShortSword"), 3));
#pragma once

#include "client/Account/ItemInstance.h"
#include "frontend/kit/Rewards.h"
#include "frontend/kit/ViewModelBase.h"

namespace ViewModel {

class IconViewModel;

// What a click on an icon does, and whether it selects the icon, or ends that. A function that is missing refuses.
struct ClickCommand {
  Func<bool(IconViewModel&clicked)> Select, DeSelect;
};
// What is shown beside an icon while it is pressed.
struct IHoldingCommand : Counted {
  // The icon's middle in the window, and half its width.
  virtual void WhenHoldingStart(float x, float y, float width) = 0;
  virtual void WhenHoldingFinshed() = 0;
};

class IconViewModel : public ViewModelBase {
 public:
  IconViewModel() = default;
  explicit IconViewModel(Ptr<IES::IESClass> row, int32_t handle = 0) : IconIES(row), Handle(handle) {}
  explicit IconViewModel(const Ref<ClientLib::ItemInstance>& instance) : ItemInstance(instance) {}

  // The row, and for an item that somebody has its instance and handle.
  Ptr<IES::IESClass> IconIES;
  Ref<ClientLib::ItemInstance> ItemInstance;
  int32_t Handle = 0;
  int32_t ItemInstanceHandle() const { return ItemInstance ? ItemInstance->Handle : -1; }
  // Lists make new icons for the same items. The family's items have handles of their own, so the number alone doesn't tell.
  bool IsOfSameItem(const IconViewModel& other) const;
  int32_t ClassId() const;  // -1 without a row
  int32_t Held() const;     // of its item, by the hero or his family
  int32_t TranscendenceValue() const { return ItemInstance ? ItemInstance->GetIntOrDefault("TranscendenceValue") : -1; }
  bool IsMaxLevel() const;

  // The picture: a kind, "@" and what the kind needs (PictureOf in ItemView.cpp). It fills an empty icon.
  const Str& IconName() const { return iconName_; }
  void IconName(const Str& value);
  PROP(int32_t, Grade, Always)
  PROP(int32_t, Reinforce, Always)
  PROP(int32_t, Level, Always)
  PROP(int32_t, OverAllPoint, Always)  // how much better than what is worn there
  PROP(Str, ItemAttribute, Always)
  PROP(Str, TopLabel, Always)
  PROP(Str, ItemName, IfGiven)
  PROP(Str, ItemDesc, IfGiven)
  PROP(Str, ItemType, IfGiven)
  PROP(Str, BgSprite, IfChanged)
  Str ItemTip, ItemAttributeDesc;

  // The count, of which the icon shows what was set last: it alone (as Value from 2 on), out of how many, or only that.
  ENUM(Counts, int32_t, StackCount, Value, MaxStackCount, OnlyMaxStackCount);
  Counts ShownCount() const { return shownCount_; }
  int32_t StackCount() const { return count_; }
  void StackCount(int32_t value) { Count(value, Counts::StackCount); }
  int32_t Value() const { return count_; }
  void Value(int32_t value) { Count(value, Counts::Value); }
  int32_t MaxStackCount() const { return maxCount_; }
  void MaxStackCount(int32_t value) { Count(count_, Counts::MaxStackCount, value); }
  void ShowOnlyMaxStackCount() { Count(count_, Counts::OnlyMaxStackCount); }
  // While a screen takes materials off their stacks, these show 0 and 1 as well.
  static inline bool ShowsLastMaterials = false;

  // Marks.
  PROP(bool, IsEquip, Always)
  PROP(bool, HasItem, Always)
  PROP(bool, BindLock, Always)
  PROP(bool, Warning, Always)     // the hero's job can't wear it
  PROP(bool, IsWarning1, Always)  // it can't be used for what the screen does
  PROP(bool, NotEnoughMaterial, Always)
  PROP(bool, NoCraftRecipe, Always)
  PROP(bool, NoneClickState, Always)
  PROP(bool, ProceedingState, IfChanged)
  bool EnableCraft() const { return enableCraft_; }
  void EnableCraft(bool value);
  bool IsEnableEquip = false;
  int32_t EquipRange = -1;  // the first slot that it fits into

  // Its sockets, and how many of them hold a card.
  PROP(int32_t, CardSlotCount, Always)
  int32_t CardCount = 0;

  // Selected. A click asks the command first, if there is one; the mark follows only icons that may be selected.
  bool SelectAble = true;
  std::optional<ViewModel::ClickCommand> ClickCommand;
  Ref<IHoldingCommand> HoldingCommand;
  bool Click() const { return isSelected_; }
  void Click(bool value);
  void OnlySelected(bool value);  // asks nobody
  bool IsMarked() const { return isMarked_; }

  // Empty icons show only their background.
  PROP(bool, Empty, Always)
  void SetEmpty();

  // The group of items with which it rests after use.
  PROP(Str, CoolDownKey, IfChanged)
  bool UseInstanceToolTip = false;

  // The same to look at. Clicks on it ask nobody.
  Ref<IconViewModel> Clone() const;

  // Fill it from its item or its row.
  void SetByItemInstance(bool setEquipState = true);
  struct FromRow {
    bool Grade = true;
    int32_t Count = -1;  // -1: keeps that of before
    int32_t Level = 0;   // -1: that of the row
    int32_t Gender = 0;  // 0: the player's
  };
  void SetIconByIES(FromRow from);
  void SetItemIconByIES();
  void SetFamilyItemIconByIES(int32_t count);
  void SetDefaultIcon(int32_t count);
  void SetInstanceDefaultIcon();
  void SetMonsterIconByIES();
  void SetCraftRecipeIcon();
  void SetCharacterTitle(const Str& value, const Str& desc);
  void SetGoods(RewardType type, int32_t amount);

  void SetOverAllPoint(const IES::IPropertyView& item, bool hideMinus);
  void SetCardSlot();
  void UpdateHasItem();
  void SetForCraft(bool ableCraftItem, bool noCraftRecipe);

 private:
  void Count(int32_t count, Counts shown) { Count(count, shown, maxCount_); }
  void Count(int32_t count, Counts shown, int32_t max);
  void SetTexts(const IES::IPropertyView& item);
  Str ItemKey(const IES::IPropertyView& item, int32_t gender = 0) const;

  Str iconName_;
  int32_t count_ = 0, maxCount_ = 0;
  Counts shownCount_ = Counts::StackCount;
  bool enableCraft_ = false, isSelected_ = false, isMarked_ = false;
};

// Whatever the row's table: items, family items, furniture and its packages, partners, monsters, titles, recipes.
Ref<IconViewModel> IconOf(Ptr<IES::IESClass> row, int32_t count = 0);
Ref<IconViewModel> IconOf(const Ref<ClientLib::ItemInstance>& item);
// An item that isn't in the bag, such as what others wear or sell: its row, and the values that are its own.
Ref<IconViewModel> IconOf(Ptr<IES::IESClass> row, const IES::IPropertyView& values);
Ref<IconViewModel> IconOf(const RewardInfo& reward);
Seq<Ref<IconViewModel>> IconsOf(const Rewards& rewards);
// Of what has so many places: empty ones follow the icons.
Seq<Ref<IconViewModel>> WithFreePlaces(Seq<Ref<IconViewModel>> icons, int32_t places);

}  // namespace ViewModel

using ViewModel::IconOf, ViewModel::IconsOf;
