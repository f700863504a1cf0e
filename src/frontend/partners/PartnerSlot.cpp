#include "frontend/partners/PartnerSlot.h"

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Grades.h"

namespace {

// Fellows have none of their own.
bool IsMaxLevel(const PartnerInfo& info) {
  if (info.ies->Idspace() == "Fellow") return false;
  const auto limit = IES::IESTableManager::GetClass("MaxLevelLimit", info.ies->Idspace());
  return info.level >= (limit ? limit->GetIntOrDefault("MaxLimitValue", 10) : 10);
}

}  // namespace

void Slot_Partner::UpdateInfo(const PartnerInfo& info) {
  SetItemIcon(*info.ies, texture_icon);
  SetLabelText(label_name, IES::GetName(*info.ies));
  SetLabelText(label_level, IsMaxLevel(info) ? Str("Max") : Str(Format("{0}", info.level)));
  sprite_grade->Name = GetGradeParterIcon(info.grade);
  sprite_gradeBg->Tint = GetGradeColor(info.grade);
  const Str attribute = info.ies->GetStringOrDefault("Attribute");
  SetActive(sprite_attribute, !attribute.empty());
  if (!attribute.empty()) sprite_attribute->Name = GetAttributeIcon(attribute);
  for (size_t i = 0; i < RankList.size(); ++i) SetActive(RankList[i], static_cast<int32_t>(i) < info.rank);
}
