// The names of the zone's classes, for headers that only pass them on. To use a class, include its own header.
// Operations take and give `Ptr`: using one that is null throws NullError, which a script's guard catches.
//
// The zone's own namespaces see all of this without a prefix.
#pragma once

#include "behavior/BehaviorTree/Fwd.h"
#include "data/IES/Fwd.h"
#include "navigation/PathFinder/Fwd.h"
#include "rules/GameCommon/Fwd.h"
#include "services/WebGameService/Fwd.h"

namespace Util {
// Incomplete types like these serve for pointers, references and function declarations. Members,
// sizeof and inheritance need the full definition. Keep class or struct as in the definition,
// because some compilers warn about a mismatch or encode the keyword in symbol names.
class AreaDefiner;
struct OvkRect;
struct Vec2;
struct Vec3;
}  // namespace Util
namespace GameCommon {
struct AnimEvent;
struct ChannelingData;
struct ChargeData;
struct EquippedItemInfo;
struct FieldObjectModelInfo;
struct HandleWithCost;
struct MovementData;
}  // namespace GameCommon
namespace Packet {
struct PKS_BASE;
namespace Message {
struct PKS_ZC_IESOBJECT;
struct PKS_ZC_IESOBJECT_ADD;
struct PKS_ZC_IESOBJECT_REMOVE;
}  // namespace Message
}  // namespace Packet
namespace SocketLib::StreamSocket {
class IStreamSocket;
}

// Declares one component class for each entry of Components.def. Space is pasted behind
// ZoneServerLib, so `::A::B` with class C declares ZoneServerLib::A::B::C and lets
// ZoneServerLib::C name it too. The expansion opens namespaces itself and therefore has to stand
// at global scope. Since all the classes end up in ZoneServerLib, their names must differ even if
// their spaces do.
#define COMPONENT(Space, Class, Getter) \
  namespace ZoneServerLib Space {       \
  class Class;                          \
  }                                     \
  namespace ZoneServerLib {             \
  using ZoneServerLib Space::Class;     \
  }
#include "zone/Objects/Components.def"
#undef COMPONENT

namespace ReportLogger::TestMode {
// Its namespace is outside ZoneServerLib, so it is declared before that one opens; a using
// declaration below brings the name in.
class ReportLogProvider;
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

struct CharLoadInfo;
struct FOCreationSettings;
struct PosInfo;

// Objects and maps. Components of objects are declared above.
class FieldMap;
class FieldMapManager;
class FieldMap_Dungeon;
class FieldObject;
class FieldObjectFactory;
class IMongen;
class MapFogTile;
class PacketSyncCache;
class Sector;
namespace Components {
class FOComponent;
namespace NpcGimmick::Logic {
// Gets no using declaration below, so it needs its namespaces in front, as does
// World::MongenManager.
class Gimmick;
}
}  // namespace Components
namespace World {
class MongenManager;
}

// Parts of characters and families.
class AbilityInstance;
class BuffInstance;
class CardInstance;
class FamilyItem;
class ItemInstance;
class SkillData;
class SkillInstance;
class StanceInstance;
class VidaruInstance;
namespace AI::Component {
struct TargetInfo;
}
namespace Components {
class FocQuestCommon;
namespace Basic {
class FamilyBuffInstance;
struct HitData;
}  // namespace Basic
namespace Family {
class StorageItemInstance;
}
}  // namespace Components
namespace NonFieldObject {
// NonFieldObject and NonFieldObjects, below, are two namespaces. A class declared in the wrong one
// would be a separate type that is never defined.
class CompanionInstance;
class FellowInstance;
class JobInstance;
}  // namespace NonFieldObject
namespace NonFieldObjects {
class ProgressCheckerCommon;
}

// The engine and its modules.
class Client;
class GameEngine;
class MockMessageQueue;
struct ReportLogData;
namespace Modules {
class LookupModule;
class PlayWikiLookupModule;
struct Location;
namespace Basic {
class FileSystemProvider;
}
}  // namespace Modules

using AI::Component::TargetInfo;
using Components::FOComponent;
using Components::FocQuestCommon;
using Components::Basic::FamilyBuffInstance;
using Components::Basic::HitData;
using Components::Family::StorageItemInstance;
using Modules::Basic::FileSystemProvider;
using NonFieldObject::CompanionInstance;
using NonFieldObject::FellowInstance;
using NonFieldObject::JobInstance;
using NonFieldObjects::ProgressCheckerCommon;
using ::ReportLogger::TestMode::ReportLogProvider;

namespace Contracts {

// An enum can be declared ahead only with its underlying type, which must be the same in the
// definition. Its values can then be stored and passed, but the enumerators stay unknown until the
// defining header is included.
enum class AnchorSelection : int32_t;
enum class ClientState : uint16_t;
enum class ConditionSign : int32_t;
enum class EFOTag : int32_t;
enum class EnterZoneType : int32_t;
enum class MoveRequestResult : int32_t;
enum class MovementRequestType : int32_t;
enum class PersistencyStatus : int32_t;

struct CollisionData;
struct CreateSkillObjects;
struct FieldBossData;
struct FieldMapCheatData;
struct MoveDestRequest;
struct RepresentData;
struct SkillArea;
class SkillPropertyInfo;
class SkillUseInfo;

class IBTProvider;
class IConnectionInstance;
class IConnectionProvider;
class ILeaveWorldProcess;
class IPersistencyClient;
class IPersistencyProvider;
class IProgressCheckerExtender;
class IReport;
class IScriptProvider;
// Visible in ZoneServerLib through the using directive below, but still a member of Contracts.
// Declaring it again directly in ZoneServerLib would make a second class and the plain name would
// no longer mean this one.
class IServerModule;

namespace Script {
class IFellowScript;
}

}  // namespace Contracts

namespace Messages {

enum class ReferenceFieldObjectType : int32_t;

// Contracts and Messages are both opened to ZoneServerLib below, so a name that is in both would
// be ambiguous where it is used without a prefix.
struct AddBuffMessage;
struct DamageMessage;
struct DOTMessage;
struct DungeonRewardMessage;
struct EnteredMapMessage;
struct HitMessage;
struct ItemHealMessage;
struct KnockbackMessage;
struct KnockbackMessage_Direction;
struct KnockbackMessage_Location;
struct ScriptMsgBase;
struct SendRewardMessage;
struct SkillAreaMessage;
struct SkillUseMessage;
struct WarpDestMessage;

}  // namespace Messages

namespace Scripting {

enum class DungeonClearReason : int32_t;
struct ScriptClass;

// Scripting isn't opened as a whole: the script interfaces keep the prefix, and only
// DungeonClearReason is brought in by name.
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
class ISkillScript;
class IStanceScript;
class IStaticNpcScript;
class IVidaruScript;

}  // namespace Scripting

using Scripting::DungeonClearReason;
using namespace Contracts;
using namespace Messages;

// The place of a component's class in Components.def.
enum class ComponentId : uint8_t {
// Numbers the classes from 0 in the order of the entries, so the third gets 2, and moving an entry
// changes the ids. With uint8_t as the base, there is room for 255 components besides Count.
#define COMPONENT(Space, Class, Getter) Class,
#include "zone/Objects/Components.def"
#undef COMPONENT
  // Equals the number of components, as it follows the last of them, and so is also free to stand
  // for no component.
  Count
};
// The answer for a type that isn't in Components.def. The match is on the exact type, so a class
// derived from a component also gets Count unless it has its own entry.
template <class T>
inline constexpr ComponentId kComponentId = ComponentId::Count;
// Ties each class to its enumerator. A declared class is enough, so looking up an id doesn't need
// the component's header. The specializations belong here, beside the template, because they must
// be seen before the first use of the id for that class.
#define COMPONENT(Space, Class, Getter) \
  template <>                           \
  inline constexpr ComponentId kComponentId<Class> = ComponentId::Class;
#include "zone/Objects/Components.def"
#undef COMPONENT

}  // namespace ZoneServerLib
