#include "frontend/maps/MapIcon.h"

#include "client/Session/Client.h"
#include "client/World/MapFogInventory.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/maps/Explored.h"

void Slot_MapIcon::ShowSign(const Str& sprite) {
  SetActive(Texture_Icon, false);
  SetActive(Sprite_ActiveIcon, !sprite.empty());
  Sprite_ActiveIcon->Name = sprite;
}
void Slot_MapIcon::ShowPicture(const Str& path) {
  SetActive(Texture_Icon, true);
  SetActive(Sprite_ActiveIcon, false);
  SetIcon(Texture_Icon, path);
}

bool Slot_MapIcon::IsKnown() const {
  using enum MapIconType;
  const auto zone = FindRow("Zone", ZoneId);
  if (!zone) return false;
  const auto isClear = [&] {
    return TileIndex == 0 || IsFogGone(*zone) || client().MapFogInventory->GetMapFogTable(ZoneId).IsOpenFromIndex(TileIndex);
  };
  switch (IconType) {
    case Statue:
      return true;
    case Portal:
      return IsFogGone(*zone) || (TileIndex == 0 && zone->GetBoolOrDefault("IsTown")) || (TileIndex != 0 && isClear());
    case FieldBoss:
      return IsStatueFound(zone->ClassName());
    case Npc:
      return isClear() && IsFound(FieldGoal::FindNpc, ClassName);
    case Monster:
      return isChosen_ && isClear() && IsFound(FieldGoal::FindMonster, ClassName);
    case Collecting:
      return isChosen_ && isClear() && IsFound(FieldGoal::FindCollectingResource, ClassName);
    case District:
      return isClear() && IsFound(FieldGoal::FindDistrictObj, ClassName);
    case Quest:
      break;
  }
  return false;
}
void Slot_MapIcon::RefreshMapIcon() { Object().Active(IsKnown()); }

void Slot_MapIcon::Choose(bool isChosen) {
  if (isChosen_ == isChosen) return;
  isChosen_ = isChosen;
  RefreshMapIcon();
  engine::GameObject& sign = Sprite_ActiveIcon->Object();
  for (engine::GameObject* each : {&sign, &Texture_Icon->Object()}) {
    engine::Tween::StopAll(*each);
    each->LocalScale = {1, 1, 1};
    if (isChosen) engine::Tween::Begin(*each, engine::Tween::What::Scale, {1.6f, 1.6f, 1}, .4f).Repeats = engine::Tween::Repeat::PingPong;
  }
}
