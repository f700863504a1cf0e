/*
 * Waits for the engine's AfterInit event and then asks for the information of each listed
 * enumeration once, ahead of its first use.
 */
#include "zone/Engine/EnumHelperInitializer.h"

#include "base/EnumInfo.h"
#include "rules/GameCommon/Enums.h"
#include "rules/ServiceCommon/Channel.h"
#include "rules/ServiceCommon/StringNames.h"
#include "zone/Contracts/Enums.h"
#include "zone/Engine/GameEngine.h"

namespace ZoneServerLib::Modules {

namespace {
// The fold calls EnumInfoOf for each type from left to right and drops the results. An enumeration
// is covered only if it is named in the list in OnAdded.
template <class... E>
void Read() {
  (EnumInfoOf<E>(), ...);
}
}  // namespace

void EnumHelperInitializer::OnAdded(GameEngine& engine) {
  using namespace GameCommon;
  afterInit_ = engine.AfterInit.Subscribe(
      Read<ServiceCommon::StringNames::ChannelType, ButtonType, ESkillType, ESkillAttribute, AreaShape, AnchorSelection, HitCheckCondition,
           DialogSelectType, EWeaponAttribute, EdefenderAttribute, ServiceCommon::DaemonMode, EBuffType, ACTIONFSMSTATE, CasterState,
           ECooldownActivateType, FieldMapType, MongenType>);
}

}  // namespace ZoneServerLib::Modules
