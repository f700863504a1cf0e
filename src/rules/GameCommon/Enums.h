// The numbered kinds that the zone, the client and the packets between them share.
// Tables hold members by name, so names are binding, case and misspellings included.
#pragma once

#include <cstdint>

#include "base/Enum.h"

namespace GameCommon {

// Action state of a field object, for the client's and the zone's state machines. NONE also means that no state is asked for.
ENUM(ACTIONFSMSTATE, int32_t, BORN, DEAD, FREEZE, QUICKMOVE, ATTACHED, KNOCKBACK, STUN, ATTACK, JUMP, MOVE, FLINCH, IDLE, ACTIVE,
     ACTIVELOOP, NONE);

// Flags of one hit, combined into a hit mask; see HitMaskUtil.h.
ENUM(HitType, int32_t, NONE = 0, SKILL = 1 << 0, CRITICAL = 1 << 1, MISS = 1 << 2, BLOCK = 1 << 3, DODGE = 1 << 4, HEAL = 1 << 5,
     MPHEAL = 1 << 6, NODIGIT = 1 << 7, TAUNT = 1 << 8, DEAD = 1 << 9, MELEE = 1 << 11, SHOOT = 1 << 12, FIRE = 1 << 13, ICE = 1 << 14,
     ELECTRO = 1 << 15, EARTH = 1 << 16, MAGIC = 1 << 17, POISON = 1 << 18, HOLY = 1 << 19, DARK = 1 << 20, OVERKILL = 1 << 21,
     DOT = 1 << 22, ACCURACY = 1 << 23, BLOCKINGIGNORE = 1 << 24, All = 0x7FFFFFFF);

// Relation of one field object to another; factions give Friend, Enemy or Neutral.
ENUM(Relation, int32_t, Self, Enemy, Friend, Fellow, Summon, FriendFellow, FriendSummon, Neutral);

// Input buttons and skill slots; a skill row's "KeyBinding" names one. A button set to zero is Skill1, not None.
ENUM(ButtonType, int32_t, None = -1, Skill1, Skill2, Skill3, Skill4, Skill5, Attack, Jump, Action, Potion, QuickAction1, QuickAction2,
     QuickAction3, QuickAction4, Max);

// A skill row's "SkillType".
ENUM(ESkillType, int32_t, None, NormalAttack, ActiveBuff, ActiveSkillDebuff, ActiveTaunt, ActiveSkillAttack, SummonMinion, CustomSkill,
     ActiveSkillCommon, Collecting, ActiveHeal, SwitchStance);

// How a skill is cast: a skill row's "ActiveType", read ignoring case.
ENUM(CasterState, int32_t, None, Cast, Shot, Charge, Casting, Channeling, Channelingshot, Walkshot);

// Answer to an attempt to use a skill.
ENUM(UseSkillResult, int32_t, Success, Invalid, NoInstance, NotCancelable, RestCooldown, NotChangeable, NotTargeted, NotSlot, NotInRange);

// Why a skill cannot be used now.
ENUM(SkillUsageMessageType, int32_t, Success, Unavaliable, UnableToAttackByBuff, MP, Cooldown, HasBuff, HasStackBuff, TargetHasBuff);

// Whether a skill's cooldown counts from the start or the end of its action: a skill row's "CooldownActivateType",
// read ignoring case.
ENUM(ECooldownActivateType, int32_t, Start, End);

// Kind of an action animation's timing record.
ENUM(EAnimEventType, int32_t, Shot, Channeling, Cast, Loop, None);

// Shape of a skill's hit area: a skill row's "AreaShape".
ENUM(AreaShape, int32_t, none, circle, rectangle, fan);

// When a skill object tests for hits: its row's "HitCheckCondition"; a row without one means immediate.
ENUM(HitCheckCondition, int32_t, immediate, collision, arrived, collecting, none);

// Side relative to an object's facing.
ENUM(DIR, int32_t, FRONT, BACK, LEFT, RIGHT);

// A buff row's "BuffType".
ENUM(EBuffType, int32_t, Buff, Debuff, Stack, CrowdControl, DOT, SystemBuff);

// How a buff hides its bearer on screen.
ENUM(BuffHidingType, int32_t, None, Translucence, Shadow, Invisible);

// An NPC row's "Race".
ENUM(ERace, int32_t, None, Plant, Beast, Demon, Mutant, Insect, Resource, StaticNpc);

// A monster row's "MonsterGrade".
ENUM(EMonGrade, int32_t, None, Common, Elite, StageBoss, FieldBoss, RecruitNPC, Minion, InstantNPC, ScareCrow, ActionNpc);

// Whether a dungeon phase spawns its monsters at once or at intervals.
ENUM(MongenType, int32_t, Immediately, Interval);

ENUM(FieldMapType, int32_t, Zone, Dungeon);

// The effect of a choice in an NPC dialogue. The dialogue's row names it in the column "SelectDialog" + the choice's key + "Type".
ENUM(DialogSelectType, int32_t, NONE, QUEST, SHOP, WARP, DUNGEON_EASY, DUNGEON_NORMAL, DUNGEON_HARD, EXIT = 9, QUEST_ACCEPT, QUEST_REWARD,
     QUEST_DIALOG_CANCEL, QUEST_SUB, ACCEPT = 100, QUEST_START = 130);

// Answer to a request to equip an item.
ENUM(EquipResponse, int32_t, SUCCESS, ITEM_NULL, ITEM_ALREADY_EQUIPPED, ITEM_IS_STACK, AWAIT_WEB_RESPONSE, INVALID_SLOT, INVALID_GENDER,
     NOT_FOUND_EQUIP_CHECK, NOT_FOUND_CATEGORY, NOT_FOUND_SUBCATEGORY, EQUIPPED_TH_WEAPON, NO_EMPTY_SPACE, FAILED_UNEQUIP, FAILED);

// Answer to a request to use an item.
ENUM(ItemUseResponse, int32_t, SUCCESS, FAILED_NOTFOUND_ITEM, FAILED_INVALID_STATE, FAILED_INVALID_USEALL, ABOVE_USAGE_LEVEL,
     FAILED_TIME_EXPIRED, FAILED_USABLE, FAILED);

// Curve of a skill object's displacement.
ENUM(EasingFunc, int32_t, Linear, Sin, SinHalf, Cos, CosHalf);

ENUM(CurrentServerMode, int32_t, NONE, VIRTUAL);

// Damage type of an attack.
ENUM(EDamageType, int32_t, None, Melee, Shoot, Magic);

// Element of a skill.
ENUM(ESkillAttribute, int32_t, None, Fire, Ice, Electro, Earth, Poison, Holy, Dark, Fusion);

// Element of a weapon.
ENUM(EWeaponAttribute, int32_t, None, Fire, Ice, Electro, Earth, Poison, Holy, Dark);

// Element of a defender: without Poison, so Holy and Dark are one lower than for skills and weapons.
ENUM(EdefenderAttribute, int32_t, None, Fire, Ice, Electro, Earth, Holy, Dark);

}  // namespace GameCommon
