#include "frontend/quests/MenuQuest.h"

#include "base/Text.h"
#include "client/Quests/ProgressChecker.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/quests/QuestState.h"
#include "frontend/session/Events.h"

Ref<UI::QuestInfo> Slot_Quest_MenuUI::Find(const Str& category) const {
  for (const auto& each : questState().PlayerQuestList)
    if (Contains(each->category, category))
      for (const auto& quest : each->questList)
        if (quest->baseClass && quest->baseClass->ClassName() == className_) return quest;
  return nullptr;
}

void Slot_Quest_MenuUI::Init(const Str& category, const Str& className, bool isNew) {
  category_ = category;
  className_ = className;
  SetActive(redDot, isNew);
  const auto quest = Find(category);
  sprite_showOnHudCheck->Enabled(!!quest);
  SetActive(obj_questShow, quest && !quest->mainQuest);
  if (!quest) return;
  SetQuestIcon(sprite_icon, quest->baseClass->GetStringOrDefault("QuestType"));
  SetLabelText(label_name, quest->title);
  label_name->Tint = sprite_icon->Tint = quest->mainQuest ? engine::Color{1, 0.76f, 0.34f, 1} : engine::Color{0.45f, 0.79f, 1, 1};
}

void Slot_Quest_MenuUI::OnClick_ShowOnHud() {
  OffRedDot();
  if (!Find("")) return;
  sprite_showOnHudCheck->Enabled(true);
  questState().IsUpdateQuestMsgList = {.reason = "OnClick_ShowOnHud", .updateRequested = true};
}
void Slot_Quest_MenuUI::OffRedDot() {
  const Str kind = GetIsNewCategory(category_);
  if (className_.empty() || kind.empty()) return;
  SetActive(redDot, false);
  const auto quest = Find(category_);
  if (quest && quest->checker) quest->checker->Set("IsNew", 0.0);
  QuestCheckedEventHandler({className_, kind});
  RemoveIsNewFromPlayerPrefs(className_, kind);
}
