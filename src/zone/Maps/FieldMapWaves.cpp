#include "data/IES/IESProperty.h"
#include "foundation/Util/Vec3.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Maps/FieldMap.h"

namespace ZoneServerLib {

void FieldMap::AddSkillArea(const SkillArea& area) {}
void FieldMap::AddSkillArea(const SkillAreaMessage& areaMsg) {}
void FieldMap::UpdateSkillArea() {}
bool FieldMap::IsTargetOnTheSkillArea(int32_t skillOwnerHandle, Vec2 skillOwnerLookDir, Vec2 targetPos, double targetRadius,
                                      Str& skillObjKey, double& totalHitTime) {
  return {};
}
bool FieldMap::CheckSkillArea(const SkillArea& area, Vec2 skillOwnerLookDir, Vec2 targetPos, double targetRadius) { return {}; }
bool FieldMap::TryGetSkillArea(std::string_view skillObjKey, Vec2& position, double& offset, double& range) { return {}; }
Ptr<IFieldObject> FieldMap::AddFieldSkill(Ptr<IFieldObject> owner, Ptr<ISkillData> skill, std::string_view skillObjectName,
                                          const Ref<SkillUseInfo>& sui) {
  return {};
}
Ptr<IFieldObject> FieldMap::AddFieldSkill(Ptr<IFieldObject> owner, Ptr<IESClass> skillClass, const Ref<SkillPropertyInfo>& skillPropInfo,
                                          std::string_view skillObjectName, const Ref<SkillUseInfo>& sui) {
  return {};
}
Ptr<IFieldObject> FieldMap::AddSummonFieldObject(Ptr<IFieldObject> owner, Ptr<IESClass> baseClass, Vec2 position, Vec2 lookdir,
                                                 Ptr<IPropertyView> overridingProperties, Ptr<GameCommon::FieldObjectModelInfo> modelInfo) {
  return {};
}
void FieldMap::RemoveMinionsByOwnerHandle(int32_t ownerHandle) {}
void FieldMap::CreateWaveAroundTarget(int32_t senderHandle, std::string_view waveName, const Seq<Str>& additionalTags, Vec2 wavePoint) {}
void FieldMap::CreateWaveAroundObj(int32_t objectHandle, std::string_view waveName, const Seq<Str>& additionalTag, double rangeMin,
                                   double rangeMax, const Dict<Str, IESProperty>& preOverrideProps,
                                   const Dict<Str, IESProperty>& overrideProps) {}
Seq<Ptr<FieldObject>> FieldMap::CreateWaveAroundPos(IESClass& wave, const Seq<Str>& additionalTags,
                                                    const Dict<Str, IESProperty>& preOverrideProps,
                                                    const Dict<Str, IESProperty>& overrideProps, Vec2 center, double rangeMin,
                                                    double rangeMax) {
  return {};
}
Seq<Ptr<FieldObject>> FieldMap::CreateWaveByAnchor(IESClass& wave, const Seq<Str>& additionalTags,
                                                   const Dict<Str, IESProperty>& preOverrideProps,
                                                   const Dict<Str, IESProperty>& overrideProps, const Seq<Ptr<IESClass>>& anchors,
                                                   Vec2 position, double rangeMin, double rangeMax) {
  return {};
}
void FieldMap::RemoveWavesByTag(const Seq<Str>& additionalTags) {}

}  // namespace ZoneServerLib
