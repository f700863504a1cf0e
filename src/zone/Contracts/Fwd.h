// What the zone is written against, declared ahead: one header for each interface
// has the rest. Operations take and give `Ptr`: using one that is null throws
// NullError, which a script's guard catches. An operation that an implementation
// leaves out does nothing and gives null, 0 or false.
//
// The zone's own namespaces see all of this without a prefix.
#pragma once

#include "behavior/BehaviorTree/Fwd.h"
#include "data/IES/Fwd.h"
#include "navigation/PathFinder/Fwd.h"
#include "rules/GameCommon/Fwd.h"
#include "services/WebGameService/Fwd.h"

namespace Util {
// Types declared ahead like these can be named in pointers, references and signatures. Code that
// creates one, reads a member or derives from it needs the full header.
class AreaDefiner;
struct OvkRect;
// CollisionData holds a Vec2 by value, which is why its header includes Util/Vec2.h and does not
// rely on this line.
struct Vec2;
struct Vec3;
}  // namespace Util
namespace GameCommon {
struct AnimEvent;
struct ChannelingData;
struct ChargeData;
struct EquippedItemInfo;
struct FieldObjectModelInfo;
// IAggroTable takes and returns these in a Seq. Reading an entry needs the full struct.
struct HandleWithCost;
struct MovementData;
}  // namespace GameCommon
namespace Packet {
struct PKS_BASE;
namespace Message {
// IAbilityInstance and IBuff hand this packet out by Ref, so their headers need no more than its
// name.
struct PKS_ZC_IESOBJECT;
struct PKS_ZC_IESOBJECT_ADD;
struct PKS_ZC_IESOBJECT_REMOVE;
}  // namespace Message
}  // namespace Packet
namespace SocketLib::StreamSocket {
class IStreamSocket;
}

namespace ZoneServerLib {

using IES::IESClass;
using IES::IESObject;
using IES::IESProperty;
using IES::IESTable;
using IES::IMessageTarget;
using IES::IPropertyView;
using IES::MessageBase;
using Packet::Message::PKS_ZC_IESOBJECT;
using Packet::Message::PKS_ZC_IESOBJECT_ADD;
using Packet::Message::PKS_ZC_IESOBJECT_REMOVE;
using Util::Vec2;
using Util::Vec3;
using WebGameService::Contracts::Models::AchievementModel;
using WebGameService::Contracts::Models::DailyQuestModel;
using WebGameService::Contracts::Models::FieldAchievementRewardInfo;
using WebGameService::Contracts::Models::Dungeon::DungeonEndType;
using WebGameService::Contracts::Models::Item::ItemTypes;
using WebGameService::Contracts::Models::Persistency::DbCraftInfo;
using WebGameService::Contracts::Models::Persistency::DbFamilyItem;
using WebGameService::Contracts::Models::Persistency::DbIESObject;
using WebGameService::Contracts::Models::Persistency::DbItemObject;
using WebGameService::Contracts::Models::Persistency::DbSkillInventory;
using WebGameService::Contracts::Models::Persistency::FamilyLoadInfo;
using WebGameService::Contracts::Models::Persistency::PcLoadInfo;
using WebGameService::Contracts::Models::Persistency::PlayWikiData;
using WebGameService::Contracts::Models::Quest::ProgressCheckerState;

// These three belong to ZoneServerLib itself, as in FOCreationSettings.h. Declared in Contracts
// they would be different types, and with the using directive at the end the bare names would
// become ambiguous.
struct CharLoadInfo;
struct FOCreationSettings;
struct PosInfo;

namespace Contracts {

// Because the underlying type is given, these enumerations have a known size and can be passed by
// value before their enumerators are seen. The type has to agree with the one in Enums.h, or the
// files that include both do not compile.
enum class AnchorSelection : int32_t;
// The only one of this group with 16 bits; the others have 32.
enum class ClientState : uint16_t;
enum class ConditionSign : int32_t;
enum class EFOTag : int32_t;
enum class EnterZoneType : int32_t;
enum class MoveRequestResult : int32_t;
enum class MovementRequestType : int32_t;
enum class PersistencyStatus : int32_t;

struct CollisionData;
struct CreateSkillObjects;
// A map hands this out by pointer. The field boss commands read its fields, so they include
// FieldBossData.h as well.
struct FieldBossData;
struct FieldMapCheatData;
struct HitData;
struct MoveDestRequest;
struct ReportLogData;
struct RepresentData;
struct RequestSkillUseInfo;
struct SkillArea;
class SkillPropertyInfo;
class SkillUseInfo;

// Objects of a map and what they can do.
class IBattleCompReceiver;
class ICollectingResource;
class ICompanion;
class IDataRepresent;
class IFieldChar;
class IFieldObject;
class IFOComponent;
class INetworkingObject;
class IPartner;
class IPC;
class IPersist;
class IQuestCompReceiver;
class IStaticNpc;

// Maps.
class IDungeonMap;
class IFieldMap;
class IMapFogData;
class ISector;

// Movement, collision and the minds of NPCs.
class IBTHost;
// An exception to the rule about operations that are left out: those of IBTProvider are pure, so a
// class that lacks one of the five cannot be instantiated.
class IBTProvider;
class ICollider;
class IDialogManager;
class IFieldCharBattle;
class IFocAICombat;
class IFocAIInteraction;
class IFocNpcInteraction;
class IMobility;
class INavigator;
class INpcGimmick;
class IRallyRunner;
class IReferenceFieldObject;
class ISteeringAgent;
class ITaskScheduler;

// Skills, jobs, abilities, buffs, aggro.
class IAbilityInstance;
// Its destructor is protected, so a table cannot be deleted through this interface; whoever made
// it has to end it by its own type.
class IAggroTable;
class IAttackTargetScorer;
// IBuff derives from IMessageTarget, but this line does not say so. A file that passes a buff as a
// message target has to include IBuff.h, or the conversion does not compile.
class IBuff;
class IBuffInventory;
class IFieldSkill;
class IFocSkillCaster;
class IJobInstance;
class IJobInventory;
class ISkill;
class ISkillData;
class ISkillInventory;
class IStance;
class ITargetInfo;

// Items, partners, quests and what the family owns.
class IAchievement;
class ICard;
class ICharInventory;
class ICompanionInstance;
class IEquipFellow;
class IFamilyBuffInstance;
class IFamilyBuffInventory;
class IFamilyItemInstance;
class IFamilyItemInventory;
class IFamilyProperty;
class IFellowComponent;
class IFellowInstance;
class IFocCraftInventory;
class IFocFamilyCash;
class IFocQuestCommon;
class IFocQuestMain;
class IFocQuestSub;
class IItemInstance;
class ILeaveWorldProcess;
class ILocalRewards;
class IProgressChecker;
class IProgressCheckerExtender;
class IRanking;
class IStorageItemInstance;
class Items;
class IVidaruInstance;
class IVidaruInventory;
namespace Component {
// The using directive for Contracts does not open this inner namespace, so the name is written
// Component::IFieldItem.
class IFieldItem;
}

// The engine and its modules.
class IClient;
class IConnectionInstance;
class IConnectionProvider;
class IFieldObjectFactory;
class IFileSystemProvider;
class IGameEngine;
class IGrpcWatchClient;
class ILocalTestServer;
class IMockMessageQueue;
class IPersistencyClient;
class IPersistencyProvider;
class IReport;
class IReportLogProvider;
class IScriptProvider;
class IServerModule;
class IZoneDataProvider;

namespace Script {
// Script lies within Contracts and is not the Scripting namespace below, which has the other
// script interfaces.
class IFellowScript;
}

}  // namespace Contracts

namespace Modules {
// Contracts::Modules, defined just below, is an alias of this namespace and so has to come after
// it. Both names lead to one place, so a bare Modules stays unambiguous in the zone even though
// Contracts is opened there.
struct Location;
class IPlayWikiLookupModule;
class ITransactionFactory;
}  // namespace Modules
namespace Contracts {
namespace Modules = ZoneServerLib::Modules;
}
namespace Transactions {
// Transactions is not opened at the end, so users write Transactions::ITxCommands.
class ITxCommands;
}

namespace Messages {

// It has to stay in Messages, where Enums.h defines it; elsewhere this would declare a second,
// unrelated type.
enum class ReferenceFieldObjectType : int32_t;

struct ScriptMsgBase;
struct AddBuffMessage;
struct EnteredMapMessage;
struct SendRewardMessage;
struct SkillUseMessage;
// Messages is opened at the end for the whole zone, which lets FieldObjectExtensions.h name this
// type without a prefix although it is in Contracts.
struct WarpDestMessage;

}  // namespace Messages

namespace Scripting {

// Of everything in Scripting, only this name is lifted into the zone, by its own using
// declaration.
enum class DungeonClearReason : int32_t;
struct ScriptClass;

// This and the interfaces after it keep the prefix, as in Scripting::IAbilityScript.
class IAbilityScript;
class IBuffScript;
class ICardScript;
class ICollectingResourceScript;
class ICompanionScript;
class IDungeonMapScript;
class IFamilyBuffScript;
class IFamilyItemScript;
class IFieldMapScript;
class IFieldObjectCollision;
class IFieldObjectScript;
class IFieldSkillScript;
class IItemScript;
class IJobScript;
class INpcScript;
class IPlayerScript;
class IProgressCheckerScript;
class IQuestClearReceiver;
class ISkillScript;
class IStanceScript;
class IStaticNpcScript;
class IVidaruScript;

}  // namespace Scripting

using Scripting::DungeonClearReason;
using namespace Contracts;
using namespace Messages;

}  // namespace ZoneServerLib
