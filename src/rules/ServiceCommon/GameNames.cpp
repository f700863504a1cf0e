#include "rules/ServiceCommon/GameNames.h"

namespace ServiceCommon::IESNames {

std::string_view ItemNames::GetPartByPredicate(bool armor) { return armor ? Armor : Weapon; }
std::vector<std::string_view> ItemNames::GetEquipGroup() {
  using namespace Extend;
  return {Extend::Weapon, SubWeapon, Shirts, Pants, Boots, Gloves};
}

bool NpcGrade::IsBoss(std::string_view grade) { return grade == StageBoss.view() || grade == FieldBoss.view(); }
bool NpcGrade::IsElite(std::string_view grade) { return grade == Elite.view(); }
bool NpcGrade::IsCommon(std::string_view grade) { return grade == Common.view(); }
bool NpcGrade::IsEliteOrCommon(std::string_view grade) { return IsElite(grade) || IsCommon(grade); }

bool NpcRace::IsDemon(std::string_view race) { return race == Demon.view(); }
bool NpcRace::IsBeast(std::string_view race) { return race == Beast.view(); }
bool NpcRace::IsPlant(std::string_view race) { return race == Plant.view(); }
bool NpcRace::IsInsect(std::string_view race) { return race == Insect.view(); }
bool NpcRace::IsMutant(std::string_view race) { return race == Mutant.view(); }

namespace NameMatchmaker {
namespace {

constexpr struct {
  std::string_view local, confirmed;
} kRewards[] = {
    {"LocalExp", "Exp"},
    {"LocalJobExp", "JobExp"},
    {"LocalFellowExp", "FellowExp"},
    {"LocalGameMoney", "GameMoney"},
    {"LocalEquip_Item", "Equip_Item"},
    {"LocalMaterial_Normal", "Material_Normal"},
    {"LocalMaterial_Rare", "Material_Rare"},
};

}  // namespace

bool LR_LocalToPublicName(std::string_view localPropName, std::string_view& publicPropName) {
  publicPropName = {};
  for (const auto& reward : kRewards)
    if (reward.local == localPropName) publicPropName = reward.confirmed;
  return !publicPropName.empty();
}

std::string_view LR_PublicToLocName(std::string_view propName) {
  for (const auto& reward : kRewards)
    if (reward.confirmed == propName) return reward.local;
  return {};
}

}  // namespace NameMatchmaker
}  // namespace ServiceCommon::IESNames
