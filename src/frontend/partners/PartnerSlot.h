// A partner as lists show him: a kupole, a fellow or a companion.
#pragma once

#include "engine/Ui/Pictures.h"
#include "frontend/kit/View.h"
#include "frontend/widgets/DotComponent.h"

struct PartnerInfo {
  Ptr<IES::IESClass> ies;  // his row
  int32_t grade = 1, level = 1, rank = 0;
  int32_t maxRank = 0;
  int64_t exp = 0;                                      // all that he has learned,
  int32_t expInLevel = 0, levelExp = 0;                 // how much of it within his level, and what that takes
  int32_t stamina = 0, maxStamina = 0;                  // of fellows
  bool isHave = true, isEquip = false, InTask = false;  // the family has him; he is with the player; he is away
};

// The highest level of a kind, by its table: "Vidaru", "Companion" or "Fellow".
int32_t MaxLevelOf(std::string_view table);
// Stars, of which he has some and could have more.
void ShowRank(const engine::Uses<Sprite, 10>& stars, int32_t rank, int32_t maxRank);
// His row's "Attribute"; hidden if he has none.
void ShowAttribute(const Use<Sprite>& sprite, const IES::IESClass& row);

class Slot_Partner final : public Slot {
 public:
  Use<engine::Texture> texture_icon;
  Use<Label> label_level, label_name;
  Use<Sprite> sprite_grade, sprite_gradeBg, sprite_attribute;
  Use<GameObject> obj_Equip, obj_select, obj_Recommend, obj_Lock, obj_task;
  Use<DotComponent> RedDotGob;
  engine::Uses<Sprite, 10> RankList;
  FIELDS(texture_icon, label_level, label_name, sprite_grade, sprite_gradeBg, sprite_attribute, obj_Equip, obj_select, obj_Recommend,
         obj_Lock, obj_task, RedDotGob, RankList)

  Func<void()> Choose;
  void OnClick_Item() {
    if (const auto choose = Choose) choose();
  }
  ACTIONS(OnClick_Item)

  void UpdateInfo(const PartnerInfo& info);
  // A partner is new until a list has shown him.
  void ShowNew(const PartnerInfo& info);
};
