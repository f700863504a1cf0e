#include "frontend/partners/PartnerSkill.h"

#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "frontend/assets/Icons.h"
#include "frontend/hud/Cooldown.h"
#include "frontend/kit/Client.h"

Ptr<const IES::IESClass> StatusRowOf(const IES::IESClass& fellow, int32_t level) {
  for (const auto& row : IES::IESTableManager::GetByCategory("FellowStatus", fellow.GetStringOrDefault("StatusCategoryName")))
    if (row->GetIntOrDefault("CharLevel") == level) return row;
  return nullptr;
}

void Slot_FellowSkill::Show(const IES::IESClass& skill, bool isLocked) {
  SetItemIcon(skill, texture_icon);
  texture_icon->Tint = isLocked ? engine::Color{.4f, .4f, .4f, 1} : engine::Color{1, 1, 1, 1};
  buff_ = "";
}

void Slot_FellowSkill::Update() {
  double left = 0;
  if (!buff_.empty() && client().Player)
    for (const auto& buff : client().Player->BuffList)
      if (buff->Category() == "VidaruBuff_CoolDown" && buff->ClassName() == buff_)
        left = buff->CreatedTime() + buff->LifeTime() - client().Clock->Now();
  ShowCooldown(sprite_cooldown, label_cooldown, left >= 1 ? left : 0, seconds_, Seconds::Cut);
  SetActive(sprite_enable, left >= 1);
}
