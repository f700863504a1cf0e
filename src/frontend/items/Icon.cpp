/*
 * Keeps the state of an icon and builds icons from rows, items and rewards. Setters store the
 * value first and then announce it, so a listener reads the new state. The IconOf functions choose
 * the filling method that suits the source, and lists are put together from their results.
 */
#include "frontend/items/Icon.h"

#include "data/IES/IPropertyViewExtensions.h"
#include "rules/PureFormula/ItemStats.h"

namespace ViewModel {

int32_t IconViewModel::ClassId() const { return IconIES ? IconIES->ClassId() : -1; }
bool IconViewModel::IsMaxLevel() const {
  return ItemInstance && ItemInstance->Level() == PureFormula::ItemUtil::GetMaxLevel(*ItemInstance);
}
// Icons without an instance never match, not even two made from the same row.
bool IconViewModel::IsOfSameItem(const IconViewModel& other) const {
  return ItemInstance && other.ItemInstance && ItemInstance->Handle == other.ItemInstance->Handle &&
         ItemInstance->IdSpace() == other.ItemInstance->IdSpace();
}

void IconViewModel::IconName(const Str& value) {
  // An empty name is ignored and the old picture stays. Any other name also ends the empty state.
  if (value.empty()) return;
  iconName_ = value;
  if (Empty()) Empty(false);
  OnPropertyChanged("IconName");
}
void IconViewModel::Count(int32_t count, Counts shown, int32_t max) {
  count_ = count;
  shownCount_ = shown;
  maxCount_ = max;
  // One name is announced for all kinds of count, so a view that listens for it catches a change
  // of kind or maximum too.
  OnPropertyChanged("StackCount");
}
void IconViewModel::EnableCraft(bool value) {
  enableCraft_ = value;
  NotEnoughMaterial(!value);
  OnPropertyChanged("EnableCraft");
}

void IconViewModel::Click(bool value) {
  // A copy, so that the functions stay alive even if one of them replaces the icon's command while
  // it runs.
  if (const auto command = ClickCommand) {
    const auto accepts = [this](const auto& ask) { return ask && ask(*this); };
    // A command that refuses may have selected the icon itself; then the click would end that.
    if (!isSelected_ && accepts(command->Select)) {
    } else if (!isSelected_ || !accepts(command->DeSelect)) {
      // Refused: the state stays and nothing is announced.
      return;
    }
  }
  isSelected_ = value;
  // Icons that can't be selected still remember the click, but show no mark.
  if (SelectAble) isMarked_ = value;
  OnPropertyChanged("Click");
}
void IconViewModel::OnlySelected(bool value) {
  isSelected_ = isMarked_ = value;
  OnPropertyChanged("Click");
}

Ref<IconViewModel> IconViewModel::Clone() const {
  const auto copy = Ref<IconViewModel>::New(IconIES, Handle);
  copy->ItemInstance = ItemInstance;
  copy->iconName_ = iconName_;
  // Sets number, kind and maximum together; the single setters would change the kind.
  copy->Count(count_, shownCount_, maxCount_);
  copy->Grade(Grade());
  copy->Reinforce(Reinforce());
  copy->Level(Level());
  copy->OverAllPoint(OverAllPoint());
  copy->IsEquip(IsEquip());
  copy->BindLock(BindLock());
  copy->IsEnableEquip = IsEnableEquip;
  copy->SelectAble = SelectAble;
  // Copied directly, because Click would announce it and might ask a command.
  copy->isSelected_ = isSelected_;
  copy->isMarked_ = isMarked_;
  copy->enableCraft_ = enableCraft_;
  copy->Warning(Warning());
  copy->NoCraftRecipe(NoCraftRecipe());
  return copy;
}

// A later IconName fills the icon again, but doesn't give back SelectAble.
void IconViewModel::SetEmpty() {
  SelectAble = isMarked_ = false;
  CoolDownKey("");
  NotEnoughMaterial(false);
  Empty(true);
}

Ref<IconViewModel> IconOf(Ptr<IES::IESClass> row, int32_t count) {
  const auto icon = Ref<IconViewModel>::New(row);
  // Without a row the caller still gets an icon, a blank one, and not null.
  if (!row) return icon;
  const Str table = row->Idspace();
  if (table == "FamilyItem") {
    icon->SetFamilyItemIconByIES(count);
  } else if (table == "Furniture" || table == "Furniture_Shop") {
    icon->ItemName(IES::GetName(*row));
    icon->Grade(row->GetIntOrDefault("Grade", 1));
    icon->SetDefaultIcon(count);
  } else if (table == "CharacterTitle") {
    icon->SetCharacterTitle(IES::GetName(*row), row->GetStringOrDefault("Description"));
  } else if (table == "CraftCategory") {
    icon->SetCraftRecipeIcon();
  } else if (table == "Npc") {
    icon->SetMonsterIconByIES();
  } else {
    icon->SetIconByIES({.Count = count});
  }
  return icon;
}
Ref<IconViewModel> IconOf(const Ref<ClientLib::ItemInstance>& item) {
  const auto icon = Ref<IconViewModel>::New(item);
  icon->SetByItemInstance();
  return icon;
}
Ref<IconViewModel> IconOf(Ptr<IES::IESClass> row, const IES::IPropertyView& values) {
  const auto item = Ref<ClientLib::ItemInstance>::New(row, -1, ClientLib::ItemInstance::ItemTypes::NONE);
  // The item's own values must be in before IconOf, which fills the icon from the instance there
  // and then.
  for (const auto& [name, value] : values.GetEnumerator()) item->Set(name, value);
  return IconOf(item);
}
Ref<IconViewModel> IconOf(const RewardInfo& reward) {
  const auto count = static_cast<int32_t>(reward.Count);
  const auto icon = reward.Row ? IconOf(reward.Row, count) : Ref<IconViewModel>::New();
  // Rewards without a row are goods, told apart by type and amount alone.
  if (!reward.Row) icon->SetGoods(reward.Type, count);
  icon->SelectAble = false;  // a touch tells what it is
  return icon;
}
Seq<Ref<IconViewModel>> IconsOf(const Rewards& rewards) {
  Seq<Ref<IconViewModel>> icons{empty};
  for (const RewardInfo& reward : rewards) icons.Add(IconOf(reward));
  return icons;
}
// Adds places but never cuts: 3 icons for 5 places get two free ones, and 7 icons stay 7.
Seq<Ref<IconViewModel>> WithFreePlaces(Seq<Ref<IconViewModel>> icons, int32_t places) {
  // All free places share one icon, so that lists know it again.
  static const Ref<IconViewModel> free = [] {
    const auto icon = Ref<IconViewModel>::New();
    icon->SetEmpty();
    // A command with no functions refuses each click. Without it, a click on one free place would
    // select the shared icon, and so all of them.
    icon->ClickCommand = ClickCommand();
    return icon;
  }();
  while (static_cast<int32_t>(icons.size()) < places) icons.Add(free);
  return icons;
}

}  // namespace ViewModel
