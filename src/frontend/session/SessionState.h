// What the reactions to packets and the screens have to know in common: session().zoneName
#pragma once

#include "base/OrderedMap.h"
#include "engine/Scene.h"
#include "frontend/session/Records.h"

namespace UI {

ENUM(ITEM_USE_RESULT, int32_t, SUCCESS, FAILED_NOTFOUND_ITEM, FAILED_INVALID_STATE, FAILED_INVALID_USEALL, FAILED_COOLDOWN_ITEM,
     ABOVE_USAGE_LEVEL, FAILED_TIME_EXPIRED, FAILED_IN_BATTLE_FIELD, FAILED_USABLE, FAILED);
ENUM(RewardPopUpUI, int32_t, WAIT, SUCCESS, SUCCES_RATE_FAIL, FAIL, DISASSEMBLE);
ENUM(FieldGoal, int32_t, FindStatue, MainQuest, SubQuest, FindNpc, FindMonster, FindCollectingResource, FindDistrictObj, MapFog,
     FindFieldBoss);

// Goes on when the player leaves the world or the game starts anew.
struct LastingState {
  int32_t CurrentSelectedQuest = 0;
  Str PrivateChannelOnlyQuest;  // can be played in a private channel alone
  Str LastMainQuestName;        // for the loading screen's tip
  QuestHintData QuestHint;
  AutoStartQuestData AutoStartQuest;

  bool isQueueing = false;  // for a dungeon
  Str MatchingKeyword;
  bool InfiniteDungeonAllCleared = false;
  int32_t CurInfiniteDungeonFloorClassId = 0;  // the tower's next floor
  FieldGoal OpenZoneMapTabType = FieldGoal::FindNpc;

  float MainUIAlpha = 0;
  bool MainUIActived = false;
  float hibernateModeTime = 0;  // seconds since the last touch
  bool hasToStopJoyStick = false, IsUnablePhotoMode = false, UseActionButton = false;
  bool cheatBtnOn = false, CheatCamOn = false;
};

struct SessionState : LastingState {
  // Quests
  std::vector<Ref<QuestCategoryInfo>> PlayerQuestList;  // after a change, raise PlayerQuestListChanged
  Ref<IES::IESClass> selectedQuest;                     // played by itself; may be a step of the client's own
  HudQuestUpdateInfo IsUpdateQuestMsgList;
  int32_t ReservedAutoPlayId = 0;
  Str AskedQuest;  // whose first talk the player has asked for: it doesn't wait until a fight is over

  // Dungeons
  bool isDungeonPlaying = false, IsDungeonHost = true, UseDungeonAdditionalReward = false, OpenDungeonResurrectUI = false;
  engine::Live<engine::GameObject> dungeonPopupObject;
  bool DungeonPopUpTimeStop = false;

  // The zone and its map
  Str zoneName = "";
  bool hasToUpdateFieldAchievement = false;

  bool IsEventShown = false;  // what is on at present: once in each visit
  bool WasInDungeon = false;  // in the land before this one

  // To be shown over the field
  std::vector<UI_DamageInfo> damageList;
  std::vector<UI_Balloon> chatBalloonList;
  std::vector<UI_EmoticonInfo> emotionList;
  std::vector<UI_Chat> chatDaemonList;
  std::vector<UI_System> chatSystemList;
  std::vector<Str> chatDisplayList;
  std::vector<NoticeInfo> NoticeList;
  std::vector<Alarm> mainNoticeAlarm;
  std::vector<NewItemInstance> NewItemList;
  ItemLog NewItemLog;

  // Dialogues
  int32_t selectDialogIndex = -1;
  bool OpenDialogText = false;

  // Items
  bool IsSucceedUsedItem = false;
  ITEM_USE_RESULT ItemUseResponse = ITEM_USE_RESULT::FAILED;
  RewardPopUpUI rewardPopUpUI{};  // what came of the upgrade, once succesCheck is true
  bool succesCheck = false;
  struct {
    int32_t classId = 0, Count = 0;
  } DisassembledItemInfo;
  bool ShopBuyResult = false;   // a purchase waits for its answer
  bool EnableItemPopup = true;  // not while a loot box opens
  bool isWatchingGachaMovie = false;

  // The skill buttons are out of date.
  bool RefreshSkillSet = false, NeedToUpdateSkillAutoCombatSetting = false, NeedToUpdateSkillBtn = false;
};

SessionState& session();
// The player has left the world, or the game starts anew.
void ResetSession();

}  // namespace UI

using namespace UI;
