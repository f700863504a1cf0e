// The banners of a new level, of the hero and of his job: what it raises, and what he can learn now.
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Tween.h"
#include "engine/Ui/Effects.h"
#include "foundation/Logger/Log.h"
#include "frontend/assets/Icons.h"
#include "frontend/characters/Abilities.h"
#include "frontend/dots/Rows.h"
#include "frontend/hud/Notice.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Rows.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Descriptions.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"

using Dots::RowOf, Dots::RowsOf;

namespace {

struct LevelupUnlock final : Slot {
  Use<Label> label_key;
  Use<engine::Texture> texture_icon;
  FIELDS(label_key, texture_icon)

  void Show(Ptr<IES::IESClass> row) {
    SetLabelText(label_key, IES::GetName(*row));
    SetItemIcon(*row, texture_icon);
  }
};

struct LevelBanner : View, NoticeBanner {
  Use<engine::Tween> tweenAlpha;
  Use<Label> label_level;
  Use<GameObject> sprite_desc;
  Rows<LevelupUnlock> grid_unlock;
  Use<engine::UiParticles> UIEffect;
  FIELDS(tweenAlpha, label_level, sprite_desc, grid_unlock, UIEffect)

  void UpdateInfo(const Str& level) override {
    UIEffect->Play();
    tweenAlpha->Reset();
    tweenAlpha->Play();
    SetLabelText(label_level, level);
  }
  void EndEffect() override {
    UIEffect->Clear();
    tweenAlpha->Play(false);
  }
  void OnShown() override { UIGlobal::CloseWindow("UIWindow_Menu"); }
  void OnHidden() override { UIEffect->Clear(); }

 protected:
  void ShowUnlocked(const IES::RowList& rows) {
    grid_unlock.Fill(rows, &LevelupUnlock::Show);
    SetActive(sprite_desc, !rows.empty());
  }
  // Abilities of the row's category that the hero's job opens and he lacks. `fits` gets the row and the job's level that it asks for.
  template <class F>
  static void AddAbilities(IES::RowList& to, const IES::IESClass& owner, F fits) {
    const Str category = owner.GetStringOrDefault("AbilityCategory");
    if (category.empty()) return;
    for (const auto& ability : RowsOf("Ability", category)) {
      const ViewModel::AbilityInfo needs(ability);
      if (client().Character->FindAbility(ability->ClassName())) continue;
      if (!needs.ReqJobClassName.empty() && needs.ReqJobClassName != client().Player->JobName()) continue;
      if (fits(*ability, needs.ReqJobLevel)) to.Add(ability);
    }
  }
  static int32_t JobLevel() {
    const auto job = client().Character->Job();
    return job ? job->JobLevel() : 0;
  }
};

struct LevelupStat final : Slot {
  Use<Label> label_key, label_value;
  Use<Sprite> sprite_up;
  FIELDS(label_key, label_value, sprite_up)

  struct Change {
    Ptr<IES::IESClass> Stat;
    int32_t Value;  // that the level gives
    bool IsRaised;
  };
  void Show(const Change& change) {
    SetLabelText(label_key, IES::GetName(*change.Stat));
    SetLabelText(label_value, GetStatValue(change.Stat->ClassName(), change.Value));
    SetActive(sprite_up, change.IsRaised);
  }
};

struct UIElement_CharacterLevelup final : LevelBanner {
  Use<Label> label_time;
  Use<GameObject> btn_quick;
  Rows<LevelupStat> grid_stat;
  FIELDS_OF(LevelBanner, label_time, btn_quick, grid_stat)

  void UpdateInfo(const Str& level) override {
    LevelBanner::UpdateInfo(level);
    if (!client().Player) return;
    ShowStats();
    ShowLearned();
    seconds_ = 5;
  }

  void OnClick_QuickSkill() {
    Object().Active(false);
    OpenUI::OpenUIAtContentView("SkillAbility", "");
  }
  void OnClick_Hide() { Object().Active(false); }
  ACTIONS(OnClick_QuickSkill, OnClick_Hide)

 private:
  static constexpr size_t kMaxStats = 4;

  void ShowStats() {
    ClientLib::FieldObject& player = *client().Player;
    const int32_t level = player.Level();
    Ptr<IES::IESClass> now, reference;
    for (const auto& row : RowsOf("StatBonus", player.GetStringOrDefault("JobCategory"))) {
      const int32_t of = row->GetIntOrDefault("CharLevel");
      if (of == level) now = row;
      if (of == (level > 2 ? level - 1 : 0)) reference = row;
    }
    std::vector<LevelupStat::Change> changes;
    if (now) {
      for (const auto& stat : RowsOf("Stat", "Main")) {
        const Sym column(stat->ClassName().view());
        const int32_t value = now->GetIntOrDefault(column);
        if (changes.size() < kMaxStats) changes.push_back({stat, value, value > (reference ? reference->GetIntOrDefault(column) : 0)});
      }
    }
    grid_stat.Fill(changes, &LevelupStat::Show);
  }
  void ShowLearned() {
    IES::RowList learned{empty};
    const auto job = client().Player->JobClass;
    if (job) {
      AddAbilities(learned, *job, [level = client().Player->Level()](const IES::IESClass& ability, int32_t needed) {
        return ability.GetIntOrDefault("ReqCharLevel") == level && JobLevel() >= needed;
      });
    }
    ShowUnlocked(learned);
    SetActive(btn_quick, !learned.empty());
  }
  void Update() override {
    if (seconds_ > 0) SetLabelText(label_time, Text(1273, seconds_));
    seconds_ -= engine::Time::deltaTime();
  }

  float seconds_ = 0;
};
LAYOUT_CLASS(UIElement_CharacterLevelup);

struct UIElement_LevelupJob final : LevelBanner {
  Use<engine::Texture> texture_jobIcon;
  FIELDS_OF(LevelBanner, texture_jobIcon)

  void UpdateInfo(const Str& text) override {
    LevelBanner::UpdateInfo(text);
    const auto job = client().Player ? client().Player->JobClass : nullptr;
    if (!job) return;
    SetJobIcon(texture_jobIcon, job->ClassId());
    IES::RowList unlocked{empty};
    AddTaught(unlocked, *job, text);
    ShowUnlocked(unlocked);
  }

  void OnClick_Close() { Object().Active(false); }
  ACTIONS(OnClick_Close)

 private:
  // What the job teaches from this level on.
  static void AddTaught(IES::RowList& to, const IES::IESClass& job, const Str& jobLevel) {
    const auto isNow = [level = client().Player->Level()](const IES::IESClass& ability, int32_t needed) {
      return ability.GetIntOrDefault("ReqCharLevel") <= level && JobLevel() == needed;
    };
    for (const auto& slot : RowsOf("SkillSlot", job.GetStringOrDefault("SkillSlotCategory"))) {
      const auto skill = slot->ContainsKey("UI_SHOW") ? RowOf("Skill", slot->GetStringOrDefault("SkillName")) : nullptr;
      if (!skill) continue;
      if (Format("{0}", slot->GetIntOrDefault("UnlockJobLv")) == jobLevel) to.Add(skill);
      AddAbilities(to, *skill, isNow);
    }
    AddAbilities(to, job, isNow);
  }
};
LAYOUT_CLASS(UIElement_LevelupJob);

// A job that was added or changed to. Layouts may place it; none does so far.
struct UIElement_NewClassAdd final : View {
  Use<engine::Tween> tweenControl;
  Use<Label> label_name;
  Use<engine::Texture> texture_icon;
  FIELDS(tweenControl, label_name, texture_icon)

  void PlayAnimation(int32_t job, bool isNew) {
    SOUND::PlayPelbrinSound("sys_levelup");
    if (const auto row = IES::IESTableManager::GetClass("Job", job)) {
      SetItemIcon(*row, texture_icon);
      SetLabelText(label_name, Text(isNew ? 494 : 1059, IES::GetName(*row)));
    } else {
      Logger::Log::Error("UIElement_NewClassAdd", "JobClass null jobId [{0}]", job);
    }
    tweenControl->Reset();
    tweenControl->Play();
  }
};
LAYOUT_CLASS(UIElement_NewClassAdd);

}  // namespace
