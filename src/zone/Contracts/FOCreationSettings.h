// Settings for the creation of a field object, besides its row.
#pragma once

#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

// The look of a character.
struct CharLoadInfo {
  int32_t ClassId = 0, JobId = 0;
  Str Name;
  int32_t Gender = 0;
  Str Customize;
  int32_t StanceId = 0;
  Seq<DbItemObject> Items{empty};  // its equipment: class id, slot and the equipped flag
};

struct FOCreationSettings {
  Ref<CharLoadInfo> CharacterContext;
  // The stored player, with its client.
  Ref<PcLoadInfo> PCContext;
  Ref<FamilyLoadInfo> FamilyContext;
  Ptr<Client> AssociatedClient;
  // Properties that are set before the script begins, and after everything else is done.
  Ptr<IPropertyView> OverridingPropertiesEarly, OverridingProperties;
  // The user of the skill that creates this summon or skill object, and the use.
  Ptr<FieldObject> Owner;
  Ref<Contracts::SkillUseInfo> SkillUseInfo;
  Ptr<const ZoneServerLib::SkillData> SkillData;
};

// A place on the mesh and where to look from there.
struct PosInfo {
  PathFinder::NavigationPoint pos;
  double angle = 0;  // degrees
};

}  // namespace ZoneServerLib
