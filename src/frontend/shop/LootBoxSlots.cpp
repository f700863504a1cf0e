/*
 * Fills slots from table rows. A result slot fades in with its icon at alpha 0, and ShowIcon has
 * to be called later to uncover it.
 */
#include "frontend/shop/LootBoxSlots.h"

#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/rules/Grades.h"
#include "frontend/sound/SoundManager.h"

using engine::Tween;

void Slot_LootBox::UpdateInfoByIes(Ptr<IES::IESClass> row, int32_t index, float seconds) {
  itemIes = row;
  // Grade 4 gives rarity 1, thus the second texture and the sound sys_tp_box_2. Above 7 it becomes
  // kGrades, which skips both.
  const int32_t grade = row->GetIntOrDefault("Grade"), rarity = grade <= 3 ? 0 : grade <= 5 ? 1 : grade <= 7 ? 2 : kGrades;
  for (int32_t i = 0; rarity < kGrades && i < static_cast<int32_t>(textureList.size()); ++i) SetActive(textureList[i], i == rarity);
  if (rarity < kGrades) SOUND::PlayPelbrinSound(Format("sys_tp_box_{0}", rarity + 1));
  const auto& player = client().Player;
  SetItemIcon(player ? player->JobName() : Str(""), player ? player->Gender : 0, *row, texture_Icon.get());
  texture_Icon->Alpha = 0;
  // Indexes start at 0, so this marks the eleventh item.
  SetActive(obj_plusOne, index == 10);
  Panel->Alpha = 0;
  Tween::Begin(Panel->Object(), Tween::What::Alpha, {1}, seconds);
}
void Slot_LootBox::ShowIcon() { Tween::Begin(texture_Icon->Object(), Tween::What::Alpha, {1}, 0.2f); }

// Does nothing for a box without a cost item, whose reqIes is null.
void Slot_ShopLootBox::OnClick_ReqItem() {
  if (reqIes) ItemInfoPopup(reqIes, Object().Position());
}

void Slot_PickupItem::UpdateSlot(const IES::IESClass& row, bool isHeld) {
  SetItemIcon(row, texture_icon.get());
  const Str attribute = row.GetStringOrDefault("Attribute");
  // Without an attribute the sprite is hidden and keeps its former name.
  SetActive(sprite_attribute, !attribute.empty());
  if (!attribute.empty()) sprite_attribute->Name = GetAttributeIcon(attribute);
  sprite_grade->Name = GetGradeParterIcon(row.GetIntOrDefault("Grade"));
  SetActive(obj_has, isHeld);
}
