#include "frontend/windows/ZoneLoading.h"

#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "data/IES/IESTable.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Util/Collections.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/kit/Client.h"
#include "frontend/quests/QuestState.h"
#include "frontend/windows/UIGlobal.h"

namespace {

using IES::IESTableManager::GetClass;

// Later quests have greater ones.
int32_t PlaceInStory(const Str& quest) {
  const auto row = quest.empty() ? nullptr : GetClass("Quest", quest);
  return row ? row->GetIntOrDefault("Episode") * 1000 + row->GetIntOrDefault("Chapter") : 0;
}

// Any that the player knows enough for.
Ptr<IES::IESClass> ChooseTip() {
  const int32_t place = PlaceInStory(std::exchange(questState().LastMainQuestName, ""));
  const auto& family = *client().FamilyData;
  std::vector<Ptr<IES::IESClass>> tips;
  const auto table = IES::IESTableManager::GetTable("Loading_Tip");
  for (const auto& row : table ? table->Rows() : IES::RowList()) {
    const Str quest = row->GetStringOrDefault("UnlockQuest"), tutorial = row->GetStringOrDefault("UnlockTutorial");
    const bool isKnown = !quest.empty()      ? GetClass("Quest", quest) && place >= PlaceInStory(quest)
                         : !tutorial.empty() ? family.GetBool(Format("Tuto_{0}", tutorial))
                                             : true;
    if (isKnown && row->Category() != "legacy") tips.push_back(row);
  }
  return Util::RandomSelect(tips);
}

}  // namespace

struct UIWindow_ZoneLoading final : UIWindow {
  Use<Label> labelState, labelTip, labelTipTitle, labelProgress;
  Use<engine::Texture> bgTexture, loadingTexture;
  Use<engine::Bar> slider;
  Use<GameObject> Obj_LayoutStory;
  FIELDS(labelState, labelTip, labelTipTitle, labelProgress, bgTexture, loadingTexture, slider, Obj_LayoutStory)

 private:
  void OnShowWindow() override {
    const auto tip = ChooseTip();
    const auto text = [&](const char* column) { return tip ? tip->GetStringOrDefault(column) : Str(""); };
    if (!text("AssetName1").empty()) bgTexture->Load(text("AssetBundleName"), text("AssetName1"));
    SetActive(bgTexture, !text("AssetName1").empty());  // else the layout's own picture
    if (!text("AssetName2").empty()) loadingTexture->Load(text("AssetBundleName"), text("AssetName2"));
    SetActive(loadingTexture, !text("AssetName2").empty());
    const bool isStory = text("Type") == "Story";
    SetActive(Obj_LayoutStory, isStory);
    SetLabelText(labelTipTitle, isStory ? text("Title") : "");
    SetLabelText(labelTip, isStory ? text("Text") : "");
    if (done_ <= 0) ZoneBuilder::InitLoadState();  // the last zone's was done
    Draw();
  }
  // Only now, not when it opens: that happens again on the way, and the bar stays full while the window fades.
  void OnHidden() override { done_ = 0, isTold_ = false; }

  // Where nothing tells how far it is, the bar goes on by itself.
  void Update() override {
    const float done = ZoneBuilder::Progress();
    isTold_ |= done < 1;
    done_ = isTold_ ? std::min(done, 1.f) : std::min(done_ + 0.03f, 1.f);
    Draw();
  }

  void Draw() {
    SetLabelText(labelState, ZoneBuilder::State());
    SetLabelText(labelProgress, Format("{0}%", static_cast<int32_t>(done_ * 100)));
    slider->Fill = done_;
  }

  float done_ = 0;
  bool isTold_ = false;
};
WINDOW(UIWindow_ZoneLoading, LoadingUI);

void CaptureLoadingTipInfo() {
  int32_t last = -1;
  for (const auto& checker : client().Quests->Attached()) {
    if (!checker->GetBoolOrDefault("MainQuest")) continue;
    const int32_t place = PlaceInStory(checker->ClassName());
    if (place < last) continue;
    last = place;
    questState().LastMainQuestName = checker->ClassName();
  }
}

void SetActiveWhileDownLoading(bool isShown) {
  const auto window = UIGlobal::FindWindow<UIWindow_ZoneLoading>();
  if (!window) return;
  SetActive(window->labelState, isShown);
  SetActive(window->labelProgress, isShown);
  SetActive(window->slider, isShown);
}
