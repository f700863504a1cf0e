// Names that quest tables are written in.
#pragma once

#include <string_view>

#include "base/Enum.h"
#include "services/WebGameService/Fwd.h"

namespace WebGameService::Contracts {

namespace Models::Quest {

// State of a quest progress checker.
ENUM(ProgressCheckerState, int32_t, NeverStarted, WaitingForStart, Started, Canceling, Canceled, WaitingForCompletion_1,
     WaitingForCompletion_2, Completed, WaitLeaveDungeonForComplete, LoadedWaitLeaveDungeon);

// Condition names of quest data.
namespace CondType {
// The names are views of string literals, so they stay valid for the whole run and need no owner.
// Comparing them with other text is exact and case-sensitive: "IsNew" matches, "isnew" does not.
inline constexpr std::string_view Value = "Value", Status = "Status", Reward = "Reward", StartDate = "StartDate", IsNew = "IsNew";
}  // namespace CondType

// Target names of quest data.
namespace TargetType {
// These are plain text rather than an ENUM, so the compiler can't catch a misspelled name in a
// table. Escort is also an action name, so that word alone doesn't tell a target from an action.
inline constexpr std::string_view Board = "Board", Npc = "Npc", Escort = "Escort", Item = "Item", Skill = "Skill", Myself = "Myself",
                                  ProgressChecker = "ProgressChecker", Zone = "Zone", Region = "Region", Group = "Group", Job = "Job",
                                  Dungeon = "Dungeon", Dialog = "Dialog", Quest = "Quest", Stack = "Stack", Time = "Time",
                                  Vidaru = "Vidaru", UI = "UI";
}  // namespace TargetType

// Action names of quest data.
namespace ActionType {
// None is an ordinary four-letter name, not an empty view, so a test with empty() doesn't find it.
// The trigger names below use these words but are written out as literals of their own, so a
// spelling changed here must be changed there by hand.
inline constexpr std::string_view Check = "Check", Change = "Change", Clear = "Clear", Collect = "Collect", Craft = "Craft", Dead = "Dead",
                                  Dye = "Dye", Enchant = "Enchant", Equip = "Equip", Enter = "Enter", Escort = "Escort", Fusion = "Fusion",
                                  Gather = "Gather", Have = "Have", Kill = "Kill", LevelChanged = "LevelChanged", None = "None",
                                  Reinforce = "Reinforce", Show = "Show", Start = "Start", Trigger = "Trigger",
                                  Transcendence = "Transcendence", Up = "Up", Use = "Use", Update = "Update", Unlock = "Unlock",
                                  Wait = "Wait", Warp = "Warp", Open = "Open";
}  // namespace ActionType

// Trigger names of quest data (action and target joined by "_").
namespace TriggerType {
// The order of the parts varies: Kill_Npc puts the action first, while Npc_Dead, Job_Change and
// Time_Wait put the target first. Craft_Quest_Start, Craft_Group_Start and Gather_Quest_Item have
// three parts, so a split at Separator can give more than two. A constant's own name needn't
// follow its text either: WaitTime holds "Time_Wait", and Collecting holds "Collect_Stack".
inline constexpr std::string_view Separator = "_", KillNpc = "Kill_Npc", NpcDead = "Npc_Dead", TriggerNpc = "Trigger_Npc",
                                  GatherItem = "Gather_Item", HaveItem = "Have_Item", UseItem = "Use_Item", UseSkill = "Use_Skill",
                                  EquipItem = "Equip_Item", TranscendenceItem = "Transcendence_Item", FusionItem = "Fusion_Item",
                                  EnchantItem = "Enchant_Item", ReinforceItem = "Reinforce_Item", DyeItem = "Dye_Item",
                                  CraftItem = "Craft_Item", CraftQuestStart = "Craft_Quest_Start", CraftGroupStart = "Craft_Group_Start",
                                  LevelChangedMyself = "LevelChanged_Myself", EnterZone = "Enter_Zone", EnterRegion = "Enter_Region",
                                  KillZone = "Kill_Zone", KillGroup = "Kill_Group", JobChange = "Job_Change",
                                  DungeonClear = "Dungeon_Clear", GatherQuestItem = "Gather_Quest_Item", Collecting = "Collect_Stack",
                                  EscortNpc = "Escort_Npc", QuestClear = "Quest_Clear", QuestStart = "Quest_Start",
                                  QuestUnlock = "Quest_Unlock", WaitTime = "Time_Wait", EquipVidaru = "Equip_Vidaru",
                                  DialogShow = "Dialog_Show", WarpRegion = "Warp_Region", OpenUI = "Open_UI";
}  // namespace TriggerType

}  // namespace Models::Quest

}  // namespace WebGameService::Contracts
