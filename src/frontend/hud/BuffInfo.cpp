// All that the hero is under, in words: his buffs, and what his family gives him for good.
#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/assets/Icons.h"
#include "frontend/house/Barrack.h"
#include "frontend/hud/BuffIcon.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Descriptions.h"
#include "frontend/rules/Levels.h"
#include "frontend/windows/UIGlobal.h"

namespace {

using ClientLib::BuffInstance, IES::IESTableManager::GetClass;

// An effect without a picture.
struct OfFamily {
  Str Name, Effect;
};

// One row, for either a buff with an icon and a running time or a family effect in words alone.
// Either UpdateSlot calls Draw first, which resets what both share, and then sets its own parts;
// Update carries the time on from there.
struct Slot_BuffInfo final : Slot {
  Use<engine::Texture> texture_icon;
  Use<Sprite> Frame, sprite_IconOverlay, sprite_Cooldown;
  Use<Label> label_name, label_time, label_desc;
  engine::Color BuffColor{1, 1, 1, 1}, DebuffColor{1, 1, 1, 1};
  FIELDS(texture_icon, Frame, sprite_IconOverlay, sprite_Cooldown, label_name, label_time, label_desc, BuffColor, DebuffColor)

  void UpdateSlot(const Ref<BuffInstance>& buff) {
    Draw(buff->Name(), GetDescriptionCalcProperty(*buff, "Description1", buff->Level()), true);
    label_name->Tint = buff->GetStringOrDefault("BuffType") == "Debuff" ? DebuffColor : BuffColor;
    SetItemIcon(*buff->BaseClass, texture_icon);
    ShowBuffOverlay(*buff, sprite_IconOverlay);
    time_ = BuffTime::Of(*buff);
  }
  void UpdateSlot(const OfFamily& effect) {
    Draw(effect.Name, effect.Effect, false);
    label_name->Tint = BuffColor;
    SetActive(sprite_IconOverlay, false);
    // Endless, so Left() gives -1 and Spent() gives 0, whatever the zero Life would yield.
    time_ = {.IsInfinite = true};
  }

 private:
  void Draw(const Str& name, const Str& text, bool hasIcon) {
    SetLabelText(label_name, name);
    SetLabelText(label_desc, text);
    SetActive(texture_icon, hasIcon);
    SetActive(Frame, hasIcon);
    SetLabelText(label_time, "");
    // Stands for the blank label just set. The next Update sees, say, 42 against -1 and writes the
    // text; an endless buff gives -1 again and the label stays blank. Without the reset, a
    // refilled row with the same seconds left would stay blank until the next second.
    shownLeft_ = -1;
  }
  void Update() override {
    if (sprite_Cooldown) sprite_Cooldown->Fill = time_.Spent();
    const int32_t left = time_.Left();
    if (std::exchange(shownLeft_, left) != left) SetLabelText(label_time, time_.Text());
  }
  BuffTime time_;
  int32_t shownLeft_ = -1;
};

struct UIElement_BuffInfo final : UIElement {
  Use<engine::ScrollView> scrollView_buffWindow;
  Use<engine::Table> buffTable;
  Rows<Slot_BuffInfo> table_char, table_family;
  FIELDS(scrollView_buffWindow, buffTable, table_char, table_family)

 private:
  void OnShown() override {
    // A buff added, updated or removed fills both tables again. Without a player there is nothing
    // to listen to, but the family's effects are still shown.
    if (const auto& player = client().Player)
      for (auto* change : {&player->OnAddBuff, &player->OnUpdateBuff, &player->OnRemoveBuff})
        Listen(*change, [this](const auto&) { Fill(); });
    Fill();
  }

  void Fill() {
    std::vector<Ref<BuffInstance>> buffs;  // one of each class
    if (client().Player)
      for (const auto& buff : client().Player->BuffList) {
        // The first shown buff of a class in BuffList stands for the others: two with the same
        // ClassId give one row. Hidden ones don't enter the list, so they don't keep a shown one
        // of their class out.
        const bool isKnown = std::ranges::any_of(buffs, [&](const auto& each) { return each->ClassId() == buff->ClassId(); });
        if (!isKnown && IsShownOnHud(*buff)) buffs.push_back(buff);
      }
    table_char.Fill(buffs, [](Slot_BuffInfo& slot, const Ref<BuffInstance>& buff) { slot.UpdateSlot(buff); });
    const auto effects = EffectsOfFamily();
    table_family.Fill(effects, [](Slot_BuffInfo& slot, const OfFamily& each) { slot.UpdateSlot(each); });
    SetActive(table_family, !effects.empty());
    // Comes after the rows are filled and the family's part is switched on or off, since both
    // change what has to be laid out.
    buffTable->Reposition();
    scrollView_buffWindow->ToStart();
  }

  static std::vector<OfFamily> EffectsOfFamily() {
    std::vector<OfFamily> all;
    // Needs FamilyData to be there, unlike the player, who may be missing.
    const auto& family = *client().FamilyData;
    const int32_t level = GetFamilyLevel(family.FamilyPoint);
    const Str effects = GetFamilyEffects(level);
    // The class row is looked up and dereferenced only for a level that has effects to tell.
    if (!effects.empty()) all.push_back({IES::GetName(*GetClass("FamilyLevelEffect", level)), effects});
    for (const auto& [classId, buff] : family.BuffInventory->All())
      all.push_back({buff->Name(), GetDescriptionCalcProperty(*buff, "Description", buff->GetIntOrDefault("Level"))});
    if (const Str bonus = BarrackUIUtil::GetPremiumFunitureBuffString(); !bonus.empty()) all.push_back({Text(2087), bonus});
    return all;
  }
};
LAYOUT_CLASS(UIElement_BuffInfo);

struct UIWindow_BuffInfo final : UIWindow {
  UIWindow_BuffInfo() { UINotchOpenType = NotchOpenType::LeftActive; }
  void OnClick_Close() { UIGlobal::CloseTopUI(); }
  void OnClick_Exit() { UIGlobal::CloseTopUI(); }
  ACTIONS(OnClick_Close, OnClick_Exit)
};
WINDOW(UIWindow_BuffInfo, Normal);

}  // namespace
