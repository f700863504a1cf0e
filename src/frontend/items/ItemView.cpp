#include "frontend/items/ItemView.h"

#include <algorithm>
#include <charconv>

#include "base/Text.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "engine/Wait.h"
#include "foundation/Logger/Log.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Grades.h"

namespace {

constexpr engine::Color kTranscended{1, 0.23f, 0.89f, 1}, kUsual{0.5f, 1, 0, 1};

using engine::Texture;

// By the key's first part; the rest doesn't count.
constexpr struct {
  std::string_view Kind;
  FixedIcon Show;
} kGoods[] = {
    {"GameMoney", {"ic_mo_silver"}},     {"BonusTP", {"ic_mo_TP"}},           {"Exp", SetExpIcon},
    {"JobExp", SetGameJobExpIcon},       {"FamilyPoint", SetFamilyPointIcon}, {"MasterAchievementPoint", SetMasterAchievementPointIcon},
    {"GuildSymbol", SetGuildSymbolIcon}, {"GuildMoney", SetGuildMoneyIcon},   {"CharacterTitle", SetCharTitleIcon},
    {"CraftIcon", SetRecipeIcon}};

bool ShowItem(Texture& texture, std::string_view key) {
  const auto fields = Split(key, '^');
  int32_t gender = 0;
  if (fields.size() != 4 || std::from_chars(fields[1].data(), fields[1].data() + fields[1].size(), gender).ec != std::errc()) return false;
  SetItemIconByJob(fields[0], gender, fields[2], fields[3], &texture);
  return true;
}

// Nothing for a number that isn't above the limit.
Str Number(const char* before, int32_t number, int32_t limit) {
  return number > limit ? Format("{0}{1}", before, Grouped(number)) : Str("");
}

}  // namespace

Str GradeFrame(int32_t grade) { return grade > 0 ? GetGradeSlotIcon(grade) : Str("area"); }

bool ShowIcon(Texture& texture, std::string_view iconName) {
  const auto parts = Split(iconName, '@');
  if (parts.size() != 2) return false;
  const auto [kind, rest] = std::pair(parts[0], parts[1]);
  if (kind == "ItemIcon") return ShowItem(texture, rest);
  if (kind == "DefaultIconName" || kind == "MonsterIcon") return SetIcon(&texture, rest), true;
  if (kind == "BossCard") return SetBossCard(&texture, rest), true;
  const auto* goods = std::ranges::find(kGoods, kind, [](const auto& each) { return each.Kind; });
  if (goods == std::end(kGoods)) return false;
  goods->Show(&texture);
  return true;
}

void ShowAttribute(const Str& attribute, const Use<Label>& name, const Use<Sprite>& sign) {
  SetLabelText(name, GetAttributeName(attribute));
  SetActive(sign, !attribute.empty());
  if (sign && !attribute.empty()) sign->Name = GetAttributeIcon(attribute);
}

void UISlot_ItemView::Awake() {
  if (Btn_Select) pressed_ = Btn_Select->OnPress.Subscribe([this](bool isDown) { Hold(isDown); });
}

void UISlot_ItemView::Changed(const Change& change) {
  if (change.Tells("Empty")) return Changed(Change());  // it hides what the others show
  const bool isThere = !vm->Empty();
  DRAW(IconName) DrawPicture();
  DRAW(Grade) { Sprite_Bg->Name = GradeFrame(isThere ? vm->Grade() : 0); }
  DRAW(Reinforce) SetLabelText(Label_Reinforce, isThere ? Number("+", vm->Reinforce(), 0) : Str(""));
  DRAW(Level) {
    SetLabelText(Label_LevelnStackCount, isThere ? Number("Lv.", vm->Level(), 0) : Str(""));
    Label_LevelnStackCount->Tint = vm->TranscendenceValue() > 0 ? kTranscended : kUsual;
  }
  DRAW(StackCount) SetLabelText(Label_StackCount, isThere ? CountText() : Str(""));
  DRAW(OverAllPoint) {
    const int32_t point = isThere ? vm->OverAllPoint() : 0;
    SetLabelText(Label_OverAlllPoint, point ? Grouped(point) : Str(""));
    SetActive(OverAll_Plus, point > 0);
    SetActive(OverAll_Minus, point < 0);
  }
  DRAW(ItemAttribute) {
    const bool hasOne = isThere && !vm->ItemAttribute().empty();
    if (hasOne) Sprite_Attribute->Name = GetAttributeIcon(vm->ItemAttribute());
    SetActive(Sprite_Attribute, hasOne);
  }
  DRAW(CardSlotCount) {
    for (size_t i = 0; i < cardSlots.size(); ++i) {
      const int32_t slot = static_cast<int32_t>(i);
      SetActive(cardSlots[i], isThere && slot < vm->CardSlotCount());
      SetActive(Sprites_CardOn[i], isThere && slot < vm->CardSlotCount() && slot < vm->CardCount);
    }
  }
  TEXT(TopLabel, Label_TopLabel);
  DRAW(IsEquip) SetActive(Sprite_RightTop, isThere && vm->IsEquip());
  SHOW(HasItem, Obj_hasItem);
  DRAW(BindLock) SetActive(Obj_bindLock, isThere && vm->BindLock());
  DRAW(Click) SetActive(Sprite_Selected, isThere && vm->IsMarked());
  SHOW(EnableCraft, Sprite_RightTopForCraft);
  DRAW(NoCraftRecipe) SetActive(Sprite_Lock1, isThere && vm->NoCraftRecipe());
  if (change.Draws("NotEnoughMaterial") || change.Draws("Warning") || change.Draws("IsWarning1")) {
    SetActive(Sprite_NotEnoughMaterial, vm->NotEnoughMaterial() && !vm->Warning());
    SetActive(Sprite_Warning1, isThere && (vm->Warning() || vm->IsWarning1()));
  }
  SHOW(NoneClickState, Sprite_NoneClickState);
  SHOW(ProceedingState, Sprite_ProceedingState);
  DRAW(CoolDownKey) {
    SetActive(Sprite_CoolDown, false);
    SetLabelText(Label_CoolDown, "");
    if (!vm->CoolDownKey().empty() && !cooling_.IsRunning()) cooling_ = StartRoutine(ShowCoolDown(this));
  }
  if (change.Draws("Empty")) {
    engine::Color color;
    const bool hasColor = engine::ReadValue(color, Has.EmptyColor);
    if (hasColor) Sprite_EmptyBg->Tint = color;
    SetActive(Sprite_EmptyBg, !isThere && hasColor);
  }
}

Str UISlot_ItemView::CountText() const {
  using enum ViewModel::IconViewModel::Counts;
  const int32_t count = vm->StackCount(), most = vm->MaxStackCount();
  switch (vm->ShownCount()) {
    case StackCount:
      return Number("", count, vm->ShowsLastMaterials && vm->IconIES && vm->IconIES->Category() == "Material_LevelUp" ? -1 : 1);
    case Value:
      return Number("", count, 1);
    case OnlyMaxStackCount:
      return Number("", most, 1);
    case MaxStackCount:
      break;
  }
  if (most == 0) return Number("", count, 1);
  return HeldOf(count, most);
}

void UISlot_ItemView::DrawPicture() {
  const Str& key = vm->IconName();
  const bool isCard = key.view().starts_with("BossCard@"), isThere = !vm->Empty() && !key.empty();
  const bool isShown = isThere && ShowIcon(isCard ? *Texture_CardIcon : *Texture_ItemIcon, key);
  if (isThere && !isShown) Logger::Log::Info("UISlot_ItemView", "Invalid IconName [ClassId : {0} _ IconName : {1}]", vm->ClassId(), key);
  SetActive(Texture_ItemIcon, isShown && !isCard);
  SetActive(Texture_CardIcon, isShown && isCard);
  SetActive(Sprite_Card, isShown && isCard);
}

Routine<engine::Wait> UISlot_ItemView::ShowCoolDown(engine::Live<UISlot_ItemView> icon) {
  while (icon && icon->vm && !icon->vm->CoolDownKey().empty()) {
    if (const auto group = client().ItemInventory->FindGroupItemCooldownToken(icon->vm->CoolDownKey())) {
      SetActive(icon->Sprite_CoolDown, group->fillAmount > 0);
      icon->Sprite_CoolDown->Fill = group->fillAmount;
      SetLabelText(icon->Label_CoolDown, group->fillAmount > 0 ? group->cooldownLabel : Str(""));
    }
    auto wait = engine::Wait::Frame();
    co_yield wait;
  }
}

void UISlot_ItemView::Hold(bool isDown) {
  holding_.Stop();
  if (!vm || !vm->HoldingCommand) return;
  if (isDown) {
    holding_ = StartRoutine(BeginToHold(this));
  } else {
    vm->HoldingCommand->WhenHoldingFinshed();
  }
}
Routine<engine::Wait> UISlot_ItemView::BeginToHold(engine::Live<UISlot_ItemView> icon) {
  auto wait = engine::Wait::Seconds(icon->Has.HoldingTime);
  co_yield wait;
  if (!icon || !icon->vm || !icon->vm->HoldingCommand) co_return;
  const engine::Vector3 place = engine::Root::Window().ToLocal(icon->Object().Position());
  icon->vm->HoldingCommand->WhenHoldingStart(place.x, place.y, icon->Sprite_Bg->Size().x / 2);
}

void UISlot_ItemView::OnClick_Select() {
  const auto model = vm;  // the click may give this icon another one
  if (!model) return;
  if (Has.IsClickable && !(Has.StaysSelected && model->Click())) model->Click(!model->Click());
  if (vm == model) Tooltip();
}
void UISlot_ItemView::Tooltip() {
  const engine::Vector3 place = Object().Position();
  if (vm->UseInstanceToolTip && vm->ItemInstance && vm->ItemInstance->Handle != 0 && vm->ItemInstance->CanEquip())
    return ItemInfoPopup(vm->ItemInstance);
  if (!Has.HasTooltip || vm->HoldingCommand) return;
  if (vm->IconIES) {
    ItemInfoPopup(vm->IconIES, place);
  } else if (!vm->ItemName().empty()) {
    ItemInfoPopup(vm->ItemName(), vm->ItemTip, place);
  } else if (!Has.ToolTipName.empty()) {
    ItemInfoPopupPropertyType(Has.ToolTipName, Has.ToolTipValue, place);
  }
}
