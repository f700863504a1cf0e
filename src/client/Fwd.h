// The client's types, declared ahead: one header for each of them has the rest.
#pragma once

#include "base/Ptr.h"
#include "base/Ref.h"
#include "data/IES/Fwd.h"
#include "navigation/PathFinder/Fwd.h"
#include "rules/GameCommon/Fwd.h"
#include "services/WebGameService/Fwd.h"

namespace base {
template <class T>
class Promise;
}
namespace Packet {
struct PKS_BASE;
}
namespace SocketLib {
class SocketData;
enum class SocketError : int32_t;
}  // namespace SocketLib
namespace Util {
class Ping;
}

namespace ClientLib {

enum class NetState : int32_t;
enum class ServerMode : int32_t;
enum class ConnectType : int32_t;
enum class Ended : int32_t;
enum class JumpState : int32_t;
enum class WalkshotDirection : int32_t;

// The session, and what the client sees of the zone.
class Client;
class Subject;
class WorldClock;
class ZoneLeave;
struct WaitQueueResp;
class WaitQueue;
class IESProxy;
class FieldObject;
class BuffInstance;
class FieldMap;
class MapFogInventory;
class SkillObjectManager;
class TaskManager;
class DungeonRun;
class NpcGimmickDirector;
class Follower;
struct FollowerInfo;

// Skills and control.
class AutoPlay;
class Targets;
class Movement;
class SkillRequests;
class Acting;
class SkillInstance;
class SkillInventory;
class SkillManager;
class FellowSkillInventory;
struct AutoCombatSetting;
class VirtualInput;

// Possessions of the character and the family.
class Character;
class ItemInstance;
class ItemInventory;
class JobInstance;
class AbilityInstance;
class CompanionInstance;
class Achievements;
class CraftInventory;
class ClientPlayWikiMgr;

// The connections to the services beside the zone.
class ChatLink;
class MarketLink;
class MatchingLink;

// Quests.
class ProgressChecker;
class QuestLog;
struct QuestRecord;
struct QuestInfo;
struct CraftInfo;
class AutoProgressManager;
class AutoProgressStatus;

namespace Behaviors {
class QuestAutoPlayScript;
}
namespace ClientPacketDispatchers {
class ClientPacketDispatcher;
}
namespace Events {
struct ChangeCurrQuestEventArgs;
struct FailedGetRankArgs;
struct FailedMoveToDungeonArgs;
struct FailedReqRankRewardArgs;
struct FamilyItemUpdateArgs;
struct FieldObjectBuffEventArgs;
struct GuildChangeEventArgs;
struct MarketLoadEventArgs;
struct MarketResponseEventArgs;
struct RewardMailEventArgs;
}  // namespace Events
namespace Family {
class FamilyInfo;
class MailInventory;
}  // namespace Family
namespace Models {
struct MoveInfo;
}
namespace Shared {
struct AutoProgressData;
struct IClientLibMessage;
}  // namespace Shared
namespace ViewModels {
class ViewModel;
}

}  // namespace ClientLib
