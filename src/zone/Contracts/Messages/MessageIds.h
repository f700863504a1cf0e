// The ids of the zone's messages and the bodies that go with them. Ids are compared by
// their text, which differs from the constant's name in places.
#pragma once

#include <string_view>

namespace ZoneServerLib {

using MsgId = std::string_view;

// For a character's battle component.
namespace FieldBattleMsg {
inline constexpr MsgId hit = "hit";                                  // HitMessage
inline constexpr MsgId DOT = "DOT";                                  // DOTMessage
inline constexpr MsgId heal = "heal";                                // HealMessage
inline constexpr MsgId mpheal = "mpheal";                            // MpHealMessage
inline constexpr MsgId itemheal = "itemheal";                        // ItemHealMessage
inline constexpr MsgId mpReduce = "mpreduce";                        // MpReduceMessage
inline constexpr MsgId IgnoreTargeting = "ignoretargeting";          // the sender can't be targeted any more
inline constexpr MsgId knockback_direction = "knockback_direction";  // KnockbackMessage_Direction
inline constexpr MsgId knockback_location = "knockback_location";    // KnockbackMessage_Location
}  // namespace FieldBattleMsg

// For a map and its script.
namespace FieldMapMsg {
inline constexpr MsgId fieldbossStart = "fieldbossStart";            // FieldMapBossStartMessage
inline constexpr MsgId fieldbossKill = "fieldbosskill";              // FieldMapBossKillMessage
inline constexpr MsgId fieldbossTimeOver = "fieldbossTimeOver";      // FieldBossTimeOverMessage
inline constexpr MsgId allUserAnnihilated = "allUserAnnihilated";    // every player of the dungeon is dead
inline constexpr MsgId endSanctumWar = "endSanctumWar";              // SanctumWarResultMessage
inline constexpr MsgId enableAllBT = "enableAllBT";                  // all behaviour trees of the map
inline constexpr MsgId disableAllBT = "disableAllBT";                // all behaviour trees of the map
inline constexpr MsgId reqEndDungeonToUser = "reqEndDungeonToUser";  // DungeonLeaveMessage
inline constexpr MsgId bossPoint = "bossPoint";                      // the points of a raid changed
inline constexpr MsgId deadJobDungeonNpc = "deadJobDungeonNpc";
inline constexpr MsgId rankDungeonEvent = "rankDungeonEvent";  // RankDungeonEventMessage
inline constexpr MsgId rankDungeonEventTimeOut = "rankDungeonEventTimeOut";
inline constexpr MsgId removeWave = "_removeWave";  // RemoveWaveMessage
inline constexpr MsgId createWave = "_createWave";  // CreateWaveMessage
}  // namespace FieldMapMsg

// For an object's script.
namespace ScriptMsg {
inline constexpr MsgId collided = "_collided";
inline constexpr MsgId click = "click";  // InteractionMessage
inline constexpr MsgId player_dead = "player_dead";
inline constexpr MsgId applyAbility = "apply_ability";         // ApplyAbilityMessages
inline constexpr MsgId HitMessageResult = "hitmessageresult";  // HitMessageResult
inline constexpr MsgId job_level_up = "job_level_up";
inline constexpr MsgId item_equip_changed = "item_equip_changed";
inline constexpr MsgId itemupdated = "item_updated";
inline constexpr MsgId vidaruUpdated = "vidaruUpdated";
inline constexpr MsgId recalcStat = "recalcStat";            // through FieldObject::RecalcByQueue
inline constexpr MsgId recalcSkillBase = "recalcSkillBase";  // through FieldObject::RecalcByQueue
inline constexpr MsgId monsterNearBy = "monsterNearBy";      // for an escort NPC
inline constexpr MsgId playerFaraway = "playerFaraway";      // for an escort NPC
inline constexpr MsgId letsMove = "letsMove";                // for an escort NPC
inline constexpr MsgId dungeonPhaseCount = "dungeonPhaseCount";
inline constexpr MsgId killJobDungeonMonster = "killJobDungeonMonster";
inline constexpr MsgId sanctumHit = "sanctumHit";        // SanctumHitMessage
inline constexpr MsgId sanctumChange = "sanctumChange";  // SanctumChangeMessage
}  // namespace ScriptMsg

// From the engine to objects and components.
namespace ServerMsg {
inline constexpr MsgId enteringMap = "_entering_map";
inline constexpr MsgId enteredMap = "_entered_map";  // EnteredMapMessage, or none
inline constexpr MsgId leavingmap = "_leavingmap_map";
inline constexpr MsgId leavedMap = "_leavedMap_map";
inline constexpr MsgId jobChanged = "jobChanged";
}  // namespace ServerMsg

// For a player's quests. Quest steps wait for the messages whose names begin with Notify.
namespace QuestMsg {
inline constexpr MsgId startedQuest = "_started_quest";      // ChangedQuestStateMessage
inline constexpr MsgId completedQuest = "_completed_quest";  // ChangedQuestStateMessage
inline constexpr MsgId jobLevelUp = "jobLevelUp";
inline constexpr MsgId enterRegion = "_enterRegion";
inline constexpr MsgId unlock = "unlock";
inline constexpr MsgId initedFocQuestSub = "_initedFocQuestSub";
inline constexpr MsgId startQuestByScript = "_startQuestByScript";                // StartQuestMessage
inline constexpr MsgId startQuestByDialog = "_startQuestByDialog";                // StartQuestMessage
inline constexpr MsgId acceptQuestByDialog = "_acceptQuestByDialog";              // StartQuestMessage
inline constexpr MsgId startQuestByQuestGroupMgr = "_startQuestByQuestGroupMgr";  // StartQuestMessage
inline constexpr MsgId completeProgressChecker = "complete_progressChecker";      // CompleteProgressCheckerMessage
inline constexpr MsgId cancelQuestByGroupMgr = "cancel_QuestGroup";               // CancelGroupQuestMessage
inline constexpr MsgId groupQuestRestart = "groupQuestRestart";

// NotifyProgressMessage
inline constexpr MsgId NotifyCraftQuestStarted = "NotifyCraftQuestStarted";
inline constexpr MsgId NotifyCraftGroupStarted = "NotifyCraftGroupStarted";
inline constexpr MsgId NotifyCollecting = "NotifyCollecting";
inline constexpr MsgId NotifyOpenUI = "NotifyOpenUI";
inline constexpr MsgId NotifyEnteredMap = "NotifyEnteredMap";
inline constexpr MsgId NotifySkillUsed = "NotifySkillUsed";
inline constexpr MsgId NotifyItemUsed = "NotifyItemUsed";
inline constexpr MsgId NotifyItemFusion = "NotifyItemFusion";
inline constexpr MsgId NotifyItemTranscendence = "NotifyItemTranscendence";
inline constexpr MsgId NotifyItemEnchanted = "NotifyItemEnchanted";
inline constexpr MsgId NotifyVidaruEquiped = "NotifyVidaruEquiped";
inline constexpr MsgId NotifyDialogEnd = "NotifyDialogEnd";

inline constexpr MsgId NotifyHaveItemClearVerification = "NotifyHaveItemClearVerification";
inline constexpr MsgId NotifyHaveItemCheck = "NotifyHaveItemCheck";
inline constexpr MsgId NotifyWaitTime = "NotifyWaitTIme";
inline constexpr MsgId NotifyItemAdded = "NotifyItemAdded";
inline constexpr MsgId NotifyItemCountUpdated = "NotifyItemCountUpdated";  // ItemCountUpdateMessage
inline constexpr MsgId NotifyItemEquipped = "NotifyItemEquipped";          // NotifyItemEquippedMessage
inline constexpr MsgId NotifyItemLevelUp = "NotifyItemLevelUp";            // NotifyItemLevelUpMessage
inline constexpr MsgId NotifyItemCrafted = "NotifyItemCrafted";            // NotifyItemCraftedMessage
inline constexpr MsgId NotifyLevelUp = "NotifyLevelUp";                    // NotifyLevelUpMessage
inline constexpr MsgId NotifyJobChanged = "NotifyJobChanged";              // NotifyJobChangedMessage
inline constexpr MsgId NotifyDungeonClear = "NotifyDungeonClear";          // NotifyDungeonMessage
inline constexpr MsgId NotifyWarpRegion = "NotifyWarpRegion";              // NotifyRegionMessage
inline constexpr MsgId NotifyEnteredRegion = "NotifyEnteredRegion";        // NotifyRegionMessage
inline constexpr MsgId NotifyEscortNpc = "NotifyEscorNpct";                // NotifyEscortNpcMessage
inline constexpr MsgId NotifyNpcDead = "NotifyNpcDead";                    // NotifyProgressMessage
inline constexpr MsgId NotifyNpcKill = "NotifyNpcKill";                    // NotifyNpcKillMessage
inline constexpr MsgId NotifyTriggerNpc = "NotifyTriggerNpc";              // NotifyTriggerNpcMessage
inline constexpr MsgId NotifyClick = "NotifyClick";                        // NotifyClickMessage
inline constexpr MsgId NotifyQuestUnlocked = "NotifyQuestUnlocked";        // NotifyUnlockQuestMessage
}  // namespace QuestMsg

// The categories of the play wiki.
namespace PlayWikiMsg {
inline constexpr MsgId ItemWiki = "ItemWiki";
inline constexpr MsgId MonsterWiki = "MonsterWiki";
inline constexpr MsgId NpcWiki = "NpcWiki";
inline constexpr MsgId QuestWiki = "QuestWiki";
inline constexpr MsgId ZoneWiki = "ZoneWiki";
inline constexpr MsgId CollectingResourceWiki = "CollectingResourceWiki";
inline constexpr MsgId DistrictObjWiki = "DistrictObjWiki";
inline constexpr MsgId WarpStatueWiki = "WarpStatueWiki";
}  // namespace PlayWikiMsg

// Battle events for buffs, abilities, equipment, cards and kupoles, which may change
// the body. The attacker's side gets the first of each pair, the defender's the second.
namespace Scripting::ApplyMsg {
// HitMessage or DOTMessage, in the order of a hit
inline constexpr MsgId Attack = "Attack";
inline constexpr MsgId TakeDamage = "TakeDamage";
inline constexpr MsgId Attack_AfterHitCheck = "Attack_AfterHitCheck";
inline constexpr MsgId TakeDamage_AfterHitCheck = "TakeDamage_AfterHitCheck";
inline constexpr MsgId Attack_IsCritical = "Attack_IsCritical";
inline constexpr MsgId TakeDamage_IsCritical = "TakeDamage_IsCritical";
inline constexpr MsgId Attack_AfterCalc = "Attack_AfterCalc";
inline constexpr MsgId TakeDamage_AfterCalc = "TakeDamage_AfterCalc";
inline constexpr MsgId Attack_NoDamage = "Attack_NoDamage";
inline constexpr MsgId TakeDamage_NoDamage = "TakeDamage_NoDamage";
inline constexpr MsgId Attack_BeforeKill = "Attack_BeforeKill";
inline constexpr MsgId TakeDamage_BeforeDeath = "TakeDamage_BeforeDeath";
inline constexpr MsgId Attack_Kill = "Attack_Kill";
inline constexpr MsgId TakeDamage_Death = "TakeDamage_Death";
inline constexpr MsgId Attack_End = "Attack_End";
inline constexpr MsgId TakeDamage_End = "TakeDamage_End";
inline constexpr MsgId TakeDamage_Last = "TakeDamage_Last";
inline constexpr MsgId Attack_Knockback = "Attack_Knockback";  // KnockbackMessage

// AddBuffMessage: before, after the buff's exclusions, after it was added
inline constexpr MsgId AddBuff = "AddBuff";
inline constexpr MsgId ReceiveBuff = "ReceiveBuff";
inline constexpr MsgId AddBuff_AfterException = "AddBuff_AfterException";
inline constexpr MsgId ReceiveBuff_AfterException = "ReceiveBuff_AfterException";
inline constexpr MsgId AddBuff_AfterSuccess = "AddBuff_AfterSuccess";
inline constexpr MsgId ReceiveBuff_AfterSuccess = "ReceiveBuff_AfterSuccess";

inline constexpr MsgId Heal = "Heal";                                  // HealMessage
inline constexpr MsgId ReceiveHeal = "ReceiveHeal";                    // HealMessage
inline constexpr MsgId ItemHeal = "ItemHeal";                          // ItemHealMessage
inline constexpr MsgId ReceiveItemHeal = "ReceiveItemHeal";            // ItemHealMessage
inline constexpr MsgId UseHealingItem = "UseHealingItem";              // ItemHealMessage
inline constexpr MsgId UseActiveSkill = "UseActiveSkill";              // ActiveSkillPropertyMessage
inline constexpr MsgId CreateSkillObj = "CreateSkillObj";              // ActiveSkillPropertyMessage
inline constexpr MsgId FSMAttack_StartSkill = "FSMAttack_StartSkill";  // FSMAttackMessage
inline constexpr MsgId FSMAttack_EndSkill = "FSMAttack_EndSkill";      // FSMAttackMessage
inline constexpr MsgId RewardValuesKiller = "RewardValuesKiller";      // BoostMessage
inline constexpr MsgId RewardValuesDead = "RewardValuesDead";          // BoostMessage
inline constexpr MsgId RideCompanion = "RideCompanion";
inline constexpr MsgId TakeOffCompanion = "TakeOffCompanion";
inline constexpr MsgId LevelUpCompanion = "LevelUpCompanion";  // ChangeBuffMessage
}  // namespace Scripting::ApplyMsg

}  // namespace ZoneServerLib
