#include "frontend/characters/DetailInfo.h"

#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/dots/Rows.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Descriptions.h"

static constexpr size_t kFewStats = 6;  // a longer list also tells shares

// How far the value lies above what is usual at the hero's level.
static bool HasShare(std::string_view stat) {
  return stat == "Accuracy" || stat == "Dodge" || stat == "BlockingIgnore" || stat == "Blocking";
}
static double ShareAboveUsual(double value, int32_t level) { return (value / (static_cast<float>(level) * 10 + 100) - 1) * 100; }

void UIElement_CharaterDetailInfo::OnShown() {
  SetStatusDetailInfo();
  SetActive(obj_popup, false);
}

void UIElement_CharaterDetailInfo::SetStatusDetailInfo() {
  const auto& player = client().Player;
  if (!player) return;
  UpdateStatList(Main, "Main");
  UpdateStatList(Sub, "Sub");
  SetLabelText(label_overAllPoint, Grouped(player->GetIntOrDefault("OverAllPoint")));
}

template <class Rows>
void UIElement_CharaterDetailInfo::UpdateStatList(Rows& grid, std::string_view category) {
  const auto& player = client().Player;
  const auto value = [&](const IES::IESClass& stat) { return player->GetOrDefault(Sym(stat.ClassName().view())); };
  std::vector<Ptr<IES::IESClass>> stats;
  size_t count = 0;
  for (const auto& stat : Dots::RowsOf("Stat", category)) {
    if (!IES::GetStringArray(*stat, "View").Contains("PLAYER")) continue;
    ++count;
    if (value(*stat) != 0 || !stat->GetBoolOrDefault("InvisibleAtZero")) stats.push_back(stat);
  }
  grid.Fill(stats, [&](Slot_MainStat& slot, Ptr<IES::IESClass> stat) {
    const double now = value(*stat);
    Str text = GetStatValue(stat, now);
    if (count > kFewStats && HasShare(stat->ClassName())) text = Format("{0} ({1:n2}%)", text, ShareAboveUsual(now, player->Level()));
    SetLabelText(slot.Label_StatName, IES::GetName(*stat));
    SetLabelText(slot.Label_Value, text);
    SetActive(slot.HelpIcon, !stat->GetStringOrDefault("Desc").empty());
    slot.Explain = IfAlive([this, stat] { ShowPopup(*stat); });
  });
}

void UIElement_CharaterDetailInfo::ShowPopup(const IES::IESClass& stat) {
  const Str text = stat.GetStringOrDefault("Desc");
  SetLabelText(label_title, stat.GetStringOrDefault("Name"));
  SetLabelText(label_desc, text);
  SetActive(obj_popup, !text.empty());
}
