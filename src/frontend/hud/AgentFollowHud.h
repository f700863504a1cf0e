// The plate of one of the field's people, beasts and things, which goes where they go. At their feet stand name and life, over their heads
// buffs, the marks of quests, and what they say.
#pragma once

#include "data/IES/IESWatch.h"
#include "frontend/field/Agent.h"
#include "frontend/hud/Balloons.h"
#include "frontend/hud/BuffIcon.h"
#include "frontend/hud/QuestMarks.h"
#include "frontend/hud/TimerGimmicks.h"
#include "frontend/widgets/Bar.h"

class UIElement_AgentFollowHud final : public View {
 public:
  Use<GameObject> hud, HeightDummy, root;  // at the feet; over the head; on the head, for balloons
  Use<GameObject> Hp, Stamina;
  Use<UIBar> hpGauge, hpGaugeDelay, StaminaGauge;
  Use<Sprite> sprite_gauge{"hud/Hp/hpGauge"}, questMark;
  Use<engine::Tween> lifeaGaugeDeadAni, tweenScale_casting;
  Use<Label> nameText, GuildNameText, labelCasting;
  Use<engine::Texture> texture_GuildEmblem;
  Use<engine::Bar> castingGauge, gatheringGauge;  // of skills that are charged; of those that take their time
  Use<Grid> buffGrid;
  Use<TimerGimmickTable> Timers{"HeightDummy/TimerGimmickTable"};
  FIELDS(hud, HeightDummy, root, Hp, Stamina, hpGauge, hpGaugeDelay, StaminaGauge, sprite_gauge, questMark, lifeaGaugeDeadAni,
         tweenScale_casting, nameText, GuildNameText, labelCasting, texture_GuildEmblem, castingGauge, gatheringGauge, buffGrid, Timers,
         MyColor, MySummonColor, EnemyColor, FriendColor, FriendSuppoterColor, NpcColor, NeutralColor, SanctumGodColor, SanctumDemonColor,
         SanctumHumanColor, GaugeFriendColor, GaugeEnemyColor, GuildNameColor)

  // Whose it is: one of the zone's objects, of the client's own, or a cutscene's figure.
  void Bind(Agent& agent);
  void Bind(FollowerAgent& agent);
  void Bind(GameObject& figure, Ptr<Actor> actor, const Str& name, const Str& secondLine);
  // Nobody's, and nothing is left on it.
  void Cleanup();

  Ptr<Agent> Who() const { return agent_.get(); }

  // Switched off, only what floats above it is seen.
  void HudActive(bool isActive);
  void SetMovieAgentHeight(float height) { movieHeight_ = height; }
  // Each frame, once figures and camera have moved. True if it has just come into sight.
  bool Step(const engine::Camera& camera);

  void Mark(const QuestMarks& marks);
  // Shows the name if the option for its kind says so (OptionShowNameMy, ...); colours it by faction and relation.
  void UpdateShowName();
  void UpdateNameColor();

  // A balloon over the object's head. Find: null if it was never needed; Get: made if there is none yet.
  template <class Balloon>
  Ptr<Balloon> Find() const {
    for (const auto& child : root->Children())
      if (const auto balloon = child->template GetComponent<Balloon>()) return balloon;
    return nullptr;
  }
  template <class Balloon>
  Balloon& Get() {
    const auto balloon = Find<Balloon>();
    return balloon ? *balloon : engine::Make<Balloon>(*root);
  }

 private:
  enum class AgentType : uint8_t { My, Summon, Monster, Player, ETC };
  using IESProperty = IES::IESProperty;

  // AgentFollowHud.cpp
  void FinishBinding();
  void Changed(Sym property, const IESProperty& from, const IESProperty& to);
  void Place(const engine::Camera& camera, engine::Vector3 feet, double height, Ptr<const Actor> actor);
  void Hide();
  bool IsHidden() const;
  void UpdateHPGauge(bool isNew);
  void OnChangedStamina(bool isNew);
  void ShowCast(bool isCasting, bool isCharge);
  void ShowProgress(const ClientLib::SkillInstance& skill);
  void AddBuff(const ClientLib::BuffInstance& buff);
  bool IsEquippedFellow() const;
  void StepEffect();

  // AgentFollowHudNames.cpp
  void WriteName();
  void UpdateGuildEmblem();
  void ColorByRelation();

  engine::Color MyColor, MySummonColor, EnemyColor, FriendColor, FriendSuppoterColor, NpcColor, NeutralColor, SanctumGodColor,
      SanctumDemonColor, SanctumHumanColor, GaugeFriendColor, GaugeEnemyColor, GuildNameColor;

  engine::Live<Agent> agent_;
  engine::Live<FollowerAgent> clientAgent_;
  engine::Live<GameObject> figure_;
  engine::Live<Actor> actor_;
  Ref<ClientLib::FieldObject> object_;  // for as long as it is followed
  bool isActive_ = false, isBound_ = false, wasSeen_ = false;
  float movieHeight_ = 0;

  AgentType type_ = AgentType::ETC;
  Str titleName_ = "";
  bool isWanted_ = false;  // by the quest that the player follows

  double castBegan_ = 0;  // by the client's clock
  size_t chargeLevel_ = 0;

  BuffIcons buffs_{buffGrid};
  Str effect_ = "";  // over its head, as soon as it is there
  Subscription buffsChanged_;
  IES::IESWatch watch_;
};
