// A partner as lists show him: a kupole, a fellow or a companion.
#pragma once

#include "engine/Ui/Pictures.h"
#include "frontend/kit/View.h"

struct PartnerInfo {
  Ptr<IES::IESClass> ies;  // his row
  int32_t grade = 1, level = 1, rank = 0;
};

class Slot_Partner final : public Slot {
 public:
  Use<engine::Texture> texture_icon;
  Use<Label> label_level, label_name;
  Use<Sprite> sprite_grade, sprite_gradeBg, sprite_attribute;
  engine::Uses<GameObject, 10> RankList;
  FIELDS(texture_icon, label_level, label_name, sprite_grade, sprite_gradeBg, sprite_attribute, RankList)

  void UpdateInfo(const PartnerInfo& info);
};
