#include "frontend/hud/Notice.h"

#include <array>
#include <deque>

#include "base/Numbers.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "engine/Wait.h"
#include "frontend/actors/Actor.h"
#include "frontend/effects/CameraShakeManager.h"
#include "frontend/effects/EffectSystem.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/hud/HudState.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Tables.h"
#include "frontend/quests/QuestRewards.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/widgets/Notices.h"
#include "frontend/windows/UIGlobal.h"

namespace {

using base::Routine, engine::Wait;
using NoticeType = NoticeInfo::NoticeType;

constexpr const char* kLevelUp = "level_up";

struct UIElement_Notice final : UIElement {
  Use<UIStatusUpdate> Object_Status;
  Use<GameObject> levelupUI, levelupJobUI, Quest, GroupALL;
  Use<engine::Tween> tweenAlpha_questStart;
  Use<engine::Typewriter> typewriterTitle{"label_startQuestName"}, typewriterDesc{"label_startQuestDesc"};
  Use<Label> label_startQuestName, label_startQuestDesc, label_questStartMsg;
  Use<GameObject> bg_short, bg_long;
  Rows<UISlot_ItemView> grid_start;
  FIELDS(Object_Status, levelupUI, levelupJobUI, Quest, GroupALL, tweenAlpha_questStart, typewriterTitle, typewriterDesc,
         label_startQuestName, label_startQuestDesc, label_questStartMsg, bg_short, bg_long, grid_start)

  void OnClick_CloseQuestStart() { SetActive(tweenAlpha_questStart, false); }
  ACTIONS(OnClick_CloseQuestStart)

 private:
  // A kind waits as long as one of a lower number is to be shown. What is shown already goes on beside it.
  struct Banner {
    NoticeType Kind;
    bool ShowsAll;                                  // else the newest one stands for all
    Routine<Wait> (*Show)(UIElement_Notice*, Str);  // until it is gone
    std::deque<Str> Waiting;
  };
  std::array<Banner, 5> banners_{{{NoticeType::Levelup, false, ShowLevelUp, {}},
                                  {NoticeType::JobLevelup, false, ShowLevelUpJob, {}},
                                  {NoticeType::QuestStart, true, ShowQuestStart, {}},
                                  {NoticeType::Status, false, ShowStatus, {}},
                                  {NoticeType::QuestGainUI, true, ShowQuestStartTmp, {}}}};
  NoticeType currentType_{};
  bool isShowing_ = false;  // as long as one is there, no other kind is chosen

  void HideAll() {
    SetActive(Object_Status, false);
    for (const auto* banner : {&levelupUI, &levelupJobUI, &Quest}) SetActive(*banner, false);
    SetActive(tweenAlpha_questStart, false);
  }
  void Awake() override {
    EffectSystem::Reserve(kLevelUp, 200);
    for (Ptr<GameObject> banner : {Object_Status ? &Object_Status->Object() : nullptr, levelupUI.get(), levelupJobUI.get(), Quest.get()})
      if (banner) banner->Parent(GroupALL.get(), false);
    HideAll();
  }
  void OnShown() override {
    isShowing_ = false;
    for (Banner& banner : banners_) StartRoutine(Run(this, &banner));
  }
  void OnHidden() override { HideAll(); }

  void Update() override {
    auto& notices = hudState().NoticeList;
    if (notices.empty() || !UIGlobal::IsOpen("UIWindow_MainUI")) return;
    for (const NoticeInfo& notice : std::exchange(notices, {}))
      for (Banner& banner : banners_)
        if (banner.Kind == notice.noticeType) banner.Waiting.push_back(notice.textMsg);
    CheckPriority();
  }
  void CheckPriority() {
    if (isShowing_) return;
    for (const Banner& banner : banners_)
      if (!banner.Waiting.empty() && banner.Kind != NoticeType::QuestGainUI) return void(currentType_ = banner.Kind);
  }
  bool MayShow(const Banner& banner) const {
    if (banner.Waiting.empty()) return false;
    if (banner.Kind == NoticeType::Levelup && currentType_ == NoticeType::JobLevelup) return false;
    return banner.Kind == NoticeType::QuestGainUI || currentType_ >= banner.Kind;
  }

  static Routine<Wait> Run(UIElement_Notice* notice, Banner* banner) {
    while (true) {
      auto turn = Wait::While([=] { return !notice->MayShow(*banner); });
      co_yield turn;
      const Str text = banner->ShowsAll ? banner->Waiting.front() : banner->Waiting.back();
      banner->ShowsAll ? banner->Waiting.pop_front() : banner->Waiting.clear();
      notice->isShowing_ = true;
      const engine::RoutineHandle showing = notice->StartRoutine(banner->Show(notice, text));
      auto shown = Wait::While([=] { return showing.IsRunning(); });
      co_yield shown;
      auto pause = Wait::Seconds(0.2f);
      co_yield pause;
      notice->isShowing_ = false;
      notice->CheckPriority();
    }
  }

  static Routine<Wait> ShowLevelUp(UIElement_Notice* notice, Str level) {
    return ShowLevel(notice->levelupUI.get(), level, "eff_ui_characterlevelup");
  }
  static Routine<Wait> ShowLevelUpJob(UIElement_Notice* notice, Str level) {
    return ShowLevel(notice->levelupJobUI.get(), level, "eff_ui_job_levelup02");
  }
  static Routine<Wait> ShowLevel(GameObject* banner, Str level, const char* sound) {
    int32_t number = 0;
    if (!banner || !TryParse(level, number) || number <= 0) co_return;
    banner->Active(true);
    const auto views = banner->GetComponentsBelow<NoticeBanner>();
    if (!views.empty()) {
      views[0]->UpdateInfo(level);
    } else if (const auto label = banner->Find("label_level")) {
      label->GetComponent<Label>()->Text = level;
      if (const auto stats = banner->Find("grid_stat")) stats->Active(false);
    }
    SOUND::PlayPelbrinSound(sound);
    PlayLevelupEffect();
    auto shown = Wait::Seconds(5);
    co_yield shown;
    if (!views.empty()) views[0]->EndEffect();
    auto fading = Wait::Seconds(0.5f);
    co_yield fading;
    banner->Active(false);
  }
  static void PlayLevelupEffect() {
    const auto agent = FieldObjectGenerator::GetPlayerAgent();
    if (!agent) return;
    EffectSystem::Create(kLevelUp, {.Position = agent->Object().Position()});
    CameraShakeManager::ShakeLevelup();
  }

  // Banners hide themselves; this waits for it.
  static Wait WhileActive(GameObject& object) {
    return Wait::While([live = engine::Live<GameObject>(&object)] { return live && live->Active(); });
  }
  static Routine<Wait> ShowQuestStart(UIElement_Notice* notice, Str text) {
    if (!notice->Quest) co_return;
    notice->Quest->Active(true);
    notice->Quest->GetComponent<NoticeBanner>()->UpdateInfo(text);
    auto shown = WhileActive(*notice->Quest);
    co_yield shown;
  }
  static Routine<Wait> ShowStatus(UIElement_Notice* notice, Str change) {
    if (!notice->Object_Status) co_return;
    notice->Object_Status->UpdateStaus(change, true);
    auto shown = WhileActive(notice->Object_Status->Object());
    co_yield shown;
  }

  // What the quest is about and what it brings, letter by letter.
  static Routine<Wait> ShowQuestStartTmp(UIElement_Notice* notice, Str questName) {
    if (!FindRow("Quest", questName)) co_return;
    notice->SetQuestInfo(GetQuestRewardData(questName));
    SOUND::PlayPelbrinSound("quest_ui_alarm_complete");
    notice->tweenAlpha_questStart->Reset();
    notice->tweenAlpha_questStart->Play();
    GameObject& banner = notice->tweenAlpha_questStart->Object();
    banner.Active(true);
    auto shown = Wait::While([&banner, end = engine::Time::realtime() + 20] { return banner.Active() && engine::Time::realtime() < end; });
    co_yield shown;
    banner.Active(false);
  }
  void SetQuestInfo(const QuestRewardData& quest) {
    SetLabelText(label_questStartMsg, Text(1140));
    SetLabelText(label_startQuestName, quest.title);
    SetLabelText(label_startQuestDesc, quest.caption);
    for (const auto* letters : {&typewriterTitle, &typewriterDesc})
      if (*letters) (*letters)->Restart();
    const auto icons = IconsOf(AsOffered(quest.rewards));
    grid_start.Fill(icons);
    ShowOnly(icons.size() < 5 ? 0 : 1, bg_short, bg_long);
  }
};
LAYOUT_CLASS(UIElement_Notice);

Ptr<UIElement_Notice> Notices() {
  const auto window = UIGlobal::FindWindow("UIWindow_Notice");
  const auto notices = window ? window->Object().GetComponentsBelow<UIElement_Notice>() : std::vector<UIElement_Notice*>();
  return notices.empty() ? nullptr : notices[0];
}
bool IsShown(Use<GameObject> UIElement_Notice::*banner) {
  const auto notices = Notices();
  return notices && (*notices).*banner && ((*notices).*banner)->Active();
}

}  // namespace

bool IsLevelUpPopupOpened() { return IsShown(&UIElement_Notice::levelupUI); }
bool IsJobLevelUpPopupOpened() { return IsShown(&UIElement_Notice::levelupJobUI); }
