// What is to be shown over the field, and how the player steers there: hudState().NoticeList
#pragma once

#include <vector>

#include "base/DateTime.h"
#include "base/Enum.h"
#include "client/Fwd.h"
#include "data/IES/IESClass.h"
#include "frontend/session/SessionState.h"
#include "rules/GameCommon/Fwd.h"

namespace UI {

struct NoticeInfo {
  ENUM(NoticeType, int32_t, None, Levelup, JobLevelup, QuestStart, Status, QuestGainUI);
  NoticeType noticeType{};
  int32_t index = 0;
  Str senderName = "", textMsg = "", imgName = "";
  bool isQuorra = false;  // the picture moves
  Ref<ClientLib::ItemInstance> item;
  int32_t questId = 0;
};

ENUM(Alarm, int32_t, None, Craft, EventDungeon, ScenarioDungeon, DailyDungeon, WeeklyDungeon, DayoftheWeekDungeon, SubQuest, ItemLevelup,
     ItemTranscendence, ItemReinforce, Job, FieldAchievement, Achievement, DailyEvents, Mail, Vidaru, Companion, Fellow, CharacterEquipInfo,
     Card, CharacterTitle, Event, Partner);

// A number that flies up from the target of a hit.
struct UI_DamageInfo {
  bool Buffering = true;  // until the hit's time has come
  int32_t attacker_handle = 0, target_handle = 0;
  int32_t damage = 0, subdamage = 0, hitCount = 0;
  GameCommon::HitType hitType{};
  float damageBoost = 0;
  bool BoostConditionActive = false;
  int32_t SkillobjectEventClassId = 0;
  double UnscaledTime = 0;       // of the hit, then of its showing
  IES::RowList DamageEventList;  // still to be shown
  int32_t Told = 0;              // of the damage, by those that were
};
struct UI_Balloon {
  int32_t sender_handle = 0;
  Str message;
};
struct UI_EmoticonInfo {
  int32_t handle = 0;
  Str iconName;
};
struct UI_Chat {
  int32_t sender_handle = 0;
  Str name, message;
  DateTime receiveTime;
};
struct UI_System {
  Str sender, message;
  DateTime receiveTime;
};

// Goes on in the next session.
struct LastingHudState {
  float MainUIAlpha = 0;
  bool MainUIActived = false;
  float hibernateModeTime = 0;  // seconds since the last touch
  bool hasToStopJoyStick = false, IsUnablePhotoMode = false, UseActionButton = false;
  bool cheatBtnOn = false, CheatCamOn = false;
};

struct HudState : LastingHudState {
  using Lasting = LastingHudState;
  std::vector<UI_DamageInfo> damageList;
  std::vector<UI_Balloon> chatBalloonList;
  std::vector<UI_EmoticonInfo> emotionList;
  std::vector<UI_Chat> chatDaemonList;
  std::vector<UI_System> chatSystemList;
  std::vector<Str> chatDisplayList;
  std::vector<NoticeInfo> NoticeList;
  std::vector<Alarm> mainNoticeAlarm;
  // The skill buttons are out of date.
  bool RefreshSkillSet = false, NeedToUpdateSkillAutoCombatSetting = false, NeedToUpdateSkillBtn = false;
};
inline HudState& hudState() { return OfSession<HudState>(); }

}  // namespace UI
