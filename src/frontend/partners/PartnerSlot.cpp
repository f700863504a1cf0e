#include "frontend/partners/PartnerSlot.h"

#include <algorithm>

#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/assets/Icons.h"
#include "frontend/dots/MenuTrees.h"
#include "frontend/dots/Seen.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Grades.h"

namespace {

// Some go well with what the hero does.
bool IsRecommended(const IES::IESClass& partner) {
  const auto& player = client().Player;
  return partner.Idspace() == "Fellow" && player && player->JobClass &&
         IES::GetStringArray(*player->JobClass, "RecommendFellowCategory").Contains(Str(partner.Category()));
}

}  // namespace

int32_t MaxLevelOf(std::string_view table) {
  const auto row = IES::IESTableManager::GetClass("MaxLevelLimit", table);
  const int32_t otherwise = table == "Fellow" ? 40 : 10;
  return row ? row->GetIntOrDefault("MaxLimitValue", otherwise) : otherwise;
}

void ShowRank(const engine::Uses<Sprite, 10>& stars, int32_t rank, int32_t maxRank) {
  constexpr engine::Color kWon{1, .86f, .55f}, kOpen{.29f, .31f, .41f};
  for (int32_t i = 0; i < static_cast<int32_t>(stars.size()); ++i) {
    const auto& star = stars[static_cast<size_t>(i)];
    SetActive(star, i < maxRank);
    if (star) star->Tint = i < rank ? kWon : kOpen;
  }
}

void ShowAttribute(const Use<Sprite>& sprite, const IES::IESClass& row) {
  const Str attribute = row.GetStringOrDefault("Attribute");
  SetActive(sprite, !attribute.empty());
  if (sprite && !attribute.empty()) sprite->Name = GetAttributeIcon(attribute);
}

void Slot_Partner::UpdateInfo(const PartnerInfo& info) {
  SetItemIcon(*info.ies, texture_icon);
  texture_icon->Tint = info.isHave ? engine::Color{1, 1, 1, 1} : engine::Color{.5f, .5f, .5f, 1};
  SetLabelText(label_name, IES::GetName(*info.ies));
  // Fellows go on as long as the heroes do.
  const bool isLast = info.ies->Idspace() != "Fellow" && info.level >= MaxLevelOf(info.ies->Idspace());
  SetLabelText(label_level, !info.isHave ? Str("") : isLast ? Str("Max") : Str(Format("{0}", info.level)));
  sprite_grade->Name = GetGradeParterIcon(info.grade);
  sprite_gradeBg->Tint = GetGradeColor(info.grade);
  ShowAttribute(sprite_attribute, *info.ies);
  ShowRank(RankList, info.rank, info.isHave ? info.rank : 0);
  SetActive(obj_Equip, info.isEquip);
  SetActive(obj_Lock, !info.isHave);
  SetActive(obj_task, info.InTask);
  SetActive(obj_Recommend, IsRecommended(*info.ies));
}

void Slot_Partner::ShowNew(const PartnerInfo& info) {
  const Str& kind = info.ies->Idspace();
  const int32_t id = info.ies->ClassId();
  const auto node = NewDots() ? NewDots()->Find("Menu", "Partner", kind, id) : nullptr;
  RedDotGob->ActiveNewDot(node && node->Activity());
  const Dots::SeenList& seen = kind == "Vidaru" ? Dots::kSeenVidarus : kind == "Fellow" ? Dots::kSeenFellows : Dots::kSeenCompanions;
  if (!info.isHave || seen.Has(id)) return;
  seen.Add(id);
  if (node) NewDots()->CalcNodeActivity(node);
}
