/*
 * Builds scripts by category and class name and wraps each in a proxy of the same interface, so
 * that callers use script and proxy alike. NewScript finds the class, makes the object, checks its
 * kind with a cast and hands it to Guarded, which picks the proxy type through ProxyOf. A proxy's
 * callback goes through Guard, which runs the script until that callback throws and from then on
 * answers with a fallback value. Messages only log what they catch, and properties are passed on
 * and also kept in the proxy.
 */
#include "zone/Scripting/ScriptProxy.h"

#include "base/Errors.h"
#include "data/IES/IESObject.h"
#include "foundation/ChromeProfileAspect/ChromeProfileManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/BitFlagsExtensions.h"
#include "foundation/Util/TypeName.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/AbilityInstance.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Combat/StanceInstance.h"
#include "zone/Contracts/IScriptProvider.h"
#include "zone/Contracts/Scripting/IAbilityScript.h"
#include "zone/Contracts/Scripting/IBuffScript.h"
#include "zone/Contracts/Scripting/ICardScript.h"
#include "zone/Contracts/Scripting/ICollectingResourceScript.h"
#include "zone/Contracts/Scripting/ICompanionScript.h"
#include "zone/Contracts/Scripting/IDungeonMapScript.h"
#include "zone/Contracts/Scripting/IFamilyBuffScript.h"
#include "zone/Contracts/Scripting/IFamilyItemScript.h"
#include "zone/Contracts/Scripting/IFellowScript.h"
#include "zone/Contracts/Scripting/IFieldSkillScript.h"
#include "zone/Contracts/Scripting/IItemScript.h"
#include "zone/Contracts/Scripting/IJobScript.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Contracts/Scripting/IPlayerScript.h"
#include "zone/Contracts/Scripting/ISkillScript.h"
#include "zone/Contracts/Scripting/IStanceScript.h"
#include "zone/Contracts/Scripting/IStaticNpcScript.h"
#include "zone/Contracts/Scripting/IVidaruScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/CardInstance.h"
#include "zone/Items/CompanionInstance.h"
#include "zone/Items/FamilyBuffInstance.h"
#include "zone/Items/FamilyItem.h"
#include "zone/Items/FellowInstance.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Items/VidaruInstance.h"
#include "zone/Maps/FieldMap.h"

namespace ZoneServerLib::Scripting {

using Contracts::Script::IFellowScript;

namespace Proxies {
namespace {

// A function of its own, so that the guard's code stays small.
void WarnSkipped(const char* loggerName, const char* callback) {
  // Logged on each skipped call, not just the first, so a failed callback that is called often,
  // such as an OnUpdate, repeats this warning.
  Logger::Log::Warn(loggerName, "{0} already raised exception. is skipped.", callback);
}
// Not a template, unlike the class whose Report calls it, so one copy serves the proxies of every
// kind. The owner may be null.
void LogRaised(const char* loggerName, const char* callback, const std::exception& error, const std::type_info& script,
               Ptr<const IESObject> owner) {
  // The row part brings its own leading space, so that nothing is left over without an owner: for
  // id space A and class name B the line reads "OnUse raise exception. T of A.B: message", and
  // without an owner "OnUse raise exception. T: message".
  const std::string row = owner ? Format(" of {0}.{1}", owner->IdSpace(), owner->ClassName()) : "";
  Logger::Log::Error(loggerName, "{0} raise exception. {1}{2}: {3}", callback, Util::TypeName(script), row, error.what());
}

// The object whose row names the script; null for a map's.
template <class Script>
Ptr<const IESObject> OwnerOf(const Script& script) {
  // The branch is chosen at compile time by the properties that the interface has, and Owner is
  // tried first. Report passes the proxy as a ScriptProxy, where the getters are visible; in the
  // final proxy classes the setters from PROPERTY hide them.
  if constexpr (requires { script.Owner(); }) {
    // Null until the owner has made itself known, so a script that throws before that is logged
    // without a row.
    return script.Owner() ? script.Owner()->IES() : nullptr;
  } else if constexpr (std::is_base_of_v<ICardScript, Script>) {
    // Has to come before the general Self branch, which a card's script would satisfy as well,
    // because the row of a card is reached through IESObj.
    return script.Self() ? script.Self()->IESObj().get() : nullptr;
  } else if constexpr (requires { script.Self(); }) {
    return script.Self() ? script.Self()->IES() : nullptr;
  } else {
    return nullptr;
  }
}

// Derives from the interface that it wraps, so that it can stand wherever the script is expected,
// and owns the script. The proxy keeps the values of Self, Owner and the like too, because
// PROPERTY passes them to both: the script works with its copy, and the log reads the proxy's.
template <class Script>
class ScriptProxy : public Script {
 protected:
  using Kind = Script;

  // The logger name is kept as a bare pointer, so it has to outlive the proxy; PROXY passes a
  // string literal.
  ScriptProxy(std::unique_ptr<Script> script, const char* loggerName) : _script(std::move(script)), LoggerName(loggerName) {
    // Tests the member, as the parameter is empty after the move. Thanks to this check the other
    // methods use _script without a test.
    if (!_script) throw ArgumentNullError("script");
  }

  // Runs one callback of the script, or returns the fallback if that callback has thrown before.
  // The bit is the callback's place in its class: PROXY takes one value of __COUNTER__ and sets
  // kFirst to the next, so when PROXY gets 40, kFirst is 41 and the first GUARD, which gets 41,
  // has bit 0. Without a fallback, Result() gives 0, false or a default-made object, and nothing
  // for void. What is caught are exceptions derived from std::exception.
  template <int32_t bit, class Result, class Call, class... Fallback>
  Result Guard(const char* callback, Call call, Fallback... fallback) {
    // The flags are an int32_t, so a class has room for 32 guarded callbacks, bits 0 to 31; one
    // more stops the build here.
    static_assert(bit < 32);
    // Made before the flag is tested, so skipped calls are within its scope too.
    const ChromeProfileAspect::ChromeProfileAttribute profile("Script", callback);
    if (Util::GetBitFlags(_exceptionFlags, bit)) {
      WarnSkipped(LoggerName, callback);
      return Result(fallback...);
    }
    try {
      // Valid for void as well, so one body serves callbacks with and without a result.
      return call();
    } catch (const std::exception& error) {
      Report(callback, error);
      // Marks this bit alone, so the script's other callbacks go on: an item script whose OnUse,
      // bit 1, has thrown still gets OnUpdate, bit 2. Nothing clears a bit again; only a new proxy
      // starts with all of them at 0.
      _exceptionFlags = Util::SetBitFlags(_exceptionFlags, bit);
      return Result(fallback...);
    }
  }

  // Used by Guard and by the messages. Only Guard sets a bit afterwards, so a message that throws
  // is logged each time.
  void Report(const char* callback, const std::exception& error) const {
    // Taking typeid of the object, not of the pointer, names the script's own class instead of the
    // interface. The row comes from Map for a map's script and from the proxy's own properties for
    // the others.
    LogRaised(LoggerName, callback, error, typeid(*_script), Map ? Ptr<const IESObject>(Map->IES()) : OwnerOf(*this));
  }

  const std::unique_ptr<Script> _script;
  const char* const LoggerName;
  // Set by OnCreate in MAP_CALLBACKS and null in the other proxies. The proxies of maps declare no
  // Self or Owner, so this is what lets the log name the row.
  Ptr<const FieldMap> Map;  // of a map's script

 private:
  int32_t _exceptionFlags = 0;  // a bit for each callback that has thrown
};

// The start of a proxy class. Its callbacks take their bits in order.
#define PROXY(Name)                                  \
  static constexpr int32_t kFirst = __COUNTER__ + 1; \
  explicit Name(std::unique_ptr<Kind> script) : ScriptProxy(std::move(script), #Name) {}
// A callback, with the value that is returned when the script has thrown, if that isn't 0.
#define GUARD(Result, Name, parameters, arguments, ...)                                                                                \
  Result Name parameters override {                                                                                                    \
    return Guard<__COUNTER__ - kFirst, Result>(#Name, [&]() -> Result { return _script->Name arguments; } __VA_OPT__(, ) __VA_ARGS__); \
  }
// A message, which is delivered even after an exception.
#define MESSAGE(Name, parameters, arguments) \
  void Name parameters override {            \
    try {                                    \
      _script->Name arguments;               \
    } catch (const std::exception& error) {  \
      Report(#Name, error);                  \
    }                                        \
  }
// The properties by which the owner makes itself known to the script.
#define PROPERTY(Type, Name)            \
  void Name(Ptr<Type> value) override { \
    _script->Name(value);               \
    Kind::Name(value);                  \
  }

// The battle events that the script handles.
#define EVENTS \
  BattleEvents Events() const override { return _script->Events(); }

// The five guarded callbacks have bits 0 to 4, from OnInitialize to OnRemove. OnApply is a message
// and has no bit.
struct AbilityScriptProxy final : ScriptProxy<IAbilityScript> {
  // Has to come before the callbacks in each proxy class: kFirst is taken from the counter here,
  // and they subtract it from their own later values.
  PROXY(AbilityScriptProxy)
  PROPERTY(AbilityInstance, Self)
  EVENTS
  GUARD(void, OnInitialize, (), ())
  GUARD(void, OnUpdate, (double timeElapsed), (timeElapsed))
  GUARD(void, OnChangedLevel, (), ())
  GUARD(void, OnChangedActivate, (), ())
  GUARD(void, OnRemove, (), ())
  MESSAGE(OnApply, (Ptr<FieldObject> relation, std::string_view msgId, Ptr<MessageBase> msgBody), (relation, msgId, msgBody))
};

// Once they have thrown, OnUpdate yields false and IsAbleToAddStack yields 0, the defaults of
// their types. Events and SearchesAround are plain queries that go to the script without Guard and
// take no bit.
struct BuffScriptProxy final : ScriptProxy<IBuffScript> {
  PROXY(BuffScriptProxy)
  PROPERTY(BuffInstance, Self)
  EVENTS
  bool SearchesAround() const override { return _script->SearchesAround(); }
  GUARD(void, OnInitialize, (double level), (level))
  GUARD(void, OnAdded, (), ())
  GUARD(bool, OnUpdate, (double timeElapsed), (timeElapsed))
  GUARD(void, OnRemove, (), ())
  GUARD(void, OnLevelUp, (), ())
  MESSAGE(OnApply, (Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody), (target, msgId, msgBody))
  GUARD(int32_t, IsAbleToAddStack, (Ptr<MessageBase> msgBody), (msgBody))
};

// Self and Parent both go to the script and stay in the proxy, but the log names the card's own
// row, which is found through Self.
struct CardScriptProxy final : ScriptProxy<ICardScript> {
  PROXY(CardScriptProxy)
  PROPERTY(CardInstance, Self)
  EVENTS
  PROPERTY(ItemInstance, Parent)
  GUARD(void, OnEquip, (), ())
  GUARD(void, OnUnequip, (), ())
  GUARD(void, OnUpdate, (double dt), (dt))
  GUARD(void, OnEnteredMap, (), ())
  MESSAGE(OnApply, (Ptr<FieldObject> relation, std::string_view msgId, Ptr<MessageBase> msgBody), (relation, msgId, msgBody))
};

// Bits 0 to 8 in the order written. The callbacks fail one by one, so a script whose OnSpawn has
// thrown still gets OnDespawn and has to cope with a start that was left halfway.
struct CompanionScriptProxy final : ScriptProxy<ICompanionScript> {
  PROXY(CompanionScriptProxy)
  PROPERTY(CompanionInstance, Self)
  GUARD(void, OnInitialize, (), ())
  GUARD(void, OnLoadCompleted, (), ())
  GUARD(void, OnEnterMap, (), ())
  GUARD(void, OnLeftMap, (), ())
  GUARD(void, OnSpawn, (), ())
  GUARD(void, OnDespawn, (), ())
  GUARD(void, OnRide, (), ())
  GUARD(void, OnRideOff, (), ())
  GUARD(void, OnLevelUp, (), ())
};

// After OnUpdate has thrown, the script still gets OnRemove, since each has a bit of its own.
struct FamilyBuffScriptProxy final : ScriptProxy<IFamilyBuffScript> {
  PROXY(FamilyBuffScriptProxy)
  PROPERTY(FamilyBuffInstance, Self)
  GUARD(void, OnInitialize, (), ())
  GUARD(void, OnUpdate, (double elapsedTime), (elapsedTime))
  GUARD(void, OnRemove, (), ())
};

// OnPreUse answers false once it has thrown. That doesn't hold back OnUse, which has its own bit;
// whether it is still called is up to the caller.
struct FamilyItemScriptProxy final : ScriptProxy<IFamilyItemScript> {
  PROXY(FamilyItemScriptProxy)
  PROPERTY(FamilyItem, Self)
  GUARD(void, OnUse, (), ())
  GUARD(bool, OnPreUse, (), ())
};

struct FellowScriptProxy final : ScriptProxy<IFellowScript> {
  PROXY(FellowScriptProxy)
  PROPERTY(FellowInstance, Self)
  GUARD(void, OnPossess, (), ())
};

// OnUse names its fallback, because the default would be whichever response has the value 0.
// OnTake and IsUsableWebItem rely on the default and answer false after a throw.
struct ItemScriptProxy final : ScriptProxy<IItemScript> {
  PROXY(ItemScriptProxy)
  PROPERTY(ItemInstance, Self)
  GUARD(void, OnCreate, (), ())
  GUARD(GameCommon::ItemUseResponse, OnUse, (), (), GameCommon::ItemUseResponse::FAILED)
  GUARD(void, OnUpdate, (Ptr<FieldObject> owner, double dt), (owner, dt))
  GUARD(bool, OnTake, (Ptr<FieldObject> receiver), (receiver))
  GUARD(void, OnRecalcCp, (), ())
  GUARD(bool, IsUsableWebItem, (const Seq<int32_t>& choices), (choices))
  GUARD(void, OnPostInit, (), ())
  GUARD(void, OnAdded, (bool addedBefore), (addedBefore))
  GUARD(void, OnLoaded, (), ())
  GUARD(void, OnEnteredMap, (bool equiped), (equiped))
  GUARD(void, OnTimeExpired, (), ())
  GUARD(void, OnRemoved, (), ())
};

// The owner comes with each call and isn't kept by the proxy, so the log names the row of the job,
// from Self, and not that of the owner.
struct JobScriptProxy final : ScriptProxy<IJobScript> {
  PROXY(JobScriptProxy)
  PROPERTY(JobInstance, Self)
  GUARD(void, OnCreated, (Ptr<FieldObject> owner), (owner))
  GUARD(void, OnEnter, (Ptr<FieldObject> owner), (owner))
  GUARD(void, OnLeave, (Ptr<FieldObject> owner), (owner))
  GUARD(void, OnLevelUp, (Ptr<FieldObject> owner, int32_t prev, int32_t curr), (owner, prev, curr))
};

// OnApply stands between OnFailureEmotion, bit 7, and OnPossess, bit 8, and takes no bit, since
// MESSAGE doesn't touch the counter. OnUnEquip answers false once it has thrown.
struct VidaruScriptProxy final : ScriptProxy<IVidaruScript> {
  PROXY(VidaruScriptProxy)
  PROPERTY(VidaruInstance, Self)
  GUARD(void, OnInitialize, (), ())
  GUARD(void, OnEquip, (), ())
  GUARD(void, OnUpdate, (double timeElapsed), (timeElapsed))
  GUARD(bool, OnUnEquip, (), ())
  GUARD(void, OnEnterMap, (), ())
  GUARD(void, OnRankUp, (), ())
  GUARD(void, OnCelebrateEmotion, (), ())
  GUARD(void, OnFailureEmotion, (), ())
  MESSAGE(OnApply, (Ptr<FieldObject> relation, std::string_view msgId, Ptr<MessageBase> msgBody), (relation, msgId, msgBody))
  GUARD(void, OnPossess, (), ())
  GUARD(void, ResetRemainCoolDown, (), ())
};

// UseSkillMsg is guarded in spite of its name, so unlike an OnApply it stops after one exception.
// OnUpdate and CheckUseSkill answer false after a throw, and CreateCustomSkillObjects gives a
// default-made Ref.
struct SkillScriptProxy final : ScriptProxy<ISkillScript> {
  PROXY(SkillScriptProxy)
  PROPERTY(SkillInstance, Self)
  GUARD(void, OnInitialize, (), ())
  GUARD(bool, OnUpdate, (GameCommon::CasterState currentCasterState), (currentCasterState))
  GUARD(void, OnRecalcCp, (), ())
  GUARD(bool, CheckUseSkill, (), ())
  GUARD(void, OnStart, (), ())
  GUARD(void, OnCastingComplete, (), ())
  GUARD(void, OnEnd, (), ())
  GUARD(void, UseSkillMsg, (Ptr<SkillUseMessage> msgBody), (msgBody))
  GUARD(Ref<CreateSkillObjects>, CreateCustomSkillObjects, (), ())
};

// OnLeave still runs for a stance whose OnEnter has thrown, so a script can't rely on OnEnter
// having been completed.
struct StanceScriptProxy final : ScriptProxy<IStanceScript> {
  PROXY(StanceScriptProxy)
  PROPERTY(StanceInstance, Self)
  GUARD(void, OnEnter, (Ptr<FieldObject> owner), (owner))
  GUARD(void, OnLeave, (Ptr<FieldObject> owner), (owner))
};

// Scripts of maps.
#define MAP_CALLBACKS                                                                  \
  void OnCreate(Ptr<FieldMap> self) override {                                         \
    Map = self;                                                                        \
    Guard<__COUNTER__ - kFirst, void>("OnCreate", [&] { _script->OnCreate(self); });   \
  }                                                                                    \
  GUARD(void, OnUpdate, (Ptr<FieldMap> self, double elapsedTime), (self, elapsedTime)) \
  GUARD(void, OnEnter, (Ptr<FieldMap> self, Ptr<FieldObject> player), (self, player))  \
  GUARD(void, OnLeave, (Ptr<FieldMap> self, Ptr<FieldObject> player), (self, player))

// OnCreate has to be the first call, as it stores the map in Map before it runs the script. Thus
// even an exception in OnCreate itself is logged with the map's row.
struct FieldMapScriptProxy final : ScriptProxy<IFieldMapScript> {
  PROXY(FieldMapScriptProxy)
  MAP_CALLBACKS
};

// Counts on from the callbacks of a plain map: OnCreate to OnLeave have bits 0 to 3, OnStart has 4
// and CompleteQuest 8. OnRecv is a message without a bit. SanctumWar_ShopBuy answers false once it
// has thrown.
struct DungeonMapScriptProxy final : ScriptProxy<IDungeonMapScript> {
  PROXY(DungeonMapScriptProxy)
  double Dungeon_age() override { return _script->Dungeon_age(); }
  // Unlike a PROPERTY, this value isn't kept in the proxy too: both accessors go to the script, so
  // there is a single age to read and write.
  void Dungeon_age(double value) override { _script->Dungeon_age(value); }
  MAP_CALLBACKS
  MESSAGE(OnRecv, (Ptr<FieldMap> self, Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody),
          (self, sender, msgId, msgBody))
  GUARD(void, OnStart, (Ptr<FieldMap_Dungeon> self), (self))
  GUARD(void, OnEnd, (Ptr<FieldMap_Dungeon> self, DungeonClearReason reason), (self, reason))
  GUARD(void, OnAfterEndUpdate, (Ptr<FieldMap_Dungeon> self, double elapsedTime), (self, elapsedTime))
  GUARD(bool, SanctumWar_ShopBuy, (Ptr<FieldMap> self, Ptr<FieldObject> pc, int32_t sanctumWarShopClassId),
        (self, pc, sanctumWarShopClassId))
  GUARD(void, CompleteQuest, (Ptr<FieldMap_Dungeon> self, Ptr<FieldObject> pc, std::string_view questName), (self, pc, questName))
};

// Scripts of field objects.
#define OBJECT_CALLBACKS                                                                                            \
  PROPERTY(IMessageTarget, Owner)                                                                                   \
  GUARD(void, OnInitialize, (), ())                                                                                 \
  GUARD(void, OnEnteredMap, (), ())                                                                                 \
  GUARD(void, OnUpdate, (double elapsedTime), (elapsedTime))                                                        \
  GUARD(void, OnReceiveScriptMsg, (Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody), \
        (sender, msgId, msgBody))                                                                                   \
  MESSAGE(OnRecv, (Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody), (sender, msgId, msgBody))
// To be placed behind OBJECT_CALLBACKS, whose four guarded callbacks have bits 0 to 3; these two
// then get 4 and 5.
#define COLLISION_CALLBACKS                                        \
  GUARD(void, OnEnterInRange, (Ptr<FieldObject> target), (target)) \
  GUARD(void, OnLeaveInRange, (Ptr<FieldObject> target), (target))

// The row for the log is found through Owner, which OBJECT_CALLBACKS declares, as there is no Self
// here. OnReward has bit 4.
struct CollectingResourcesScriptProxy final : ScriptProxy<ICollectingResourceScript> {
  PROXY(CollectingResourcesScriptProxy)
  OBJECT_CALLBACKS
  GUARD(void, OnReward, (Ptr<FieldObject> killer), (killer))
};

// The collision callbacks are guarded one by one, so a throw in OnCollisionStay leaves those for
// entering and leaving at work. OnRecv_arrived and OnRecv_despawned are messages and are delivered
// even after a failure.
struct FieldSkillScriptProxy final : ScriptProxy<IFieldSkillScript> {
  PROXY(FieldSkillScriptProxy)
  OBJECT_CALLBACKS
  PROPERTY(FocFieldSkill, FieldSkill)
  bool CreateCustomMessage(Ptr<FieldObject> targetObj, Ref<MessageBase>& msg) override {
    // Cleared before the guard, because a skipped call doesn't reach the script: the caller then
    // gets false and a null message, not what the reference held before.
    msg = nullptr;
    // Written out in place of GUARD because of the line above. It draws its bit from the counter
    // in the same way, 4 here, and OnCollisionEnter goes on with 5.
    return Guard<__COUNTER__ - kFirst, bool>("CreateCustomMessage", [&] { return _script->CreateCustomMessage(targetObj, msg); });
  }
  GUARD(void, OnCollisionEnter, (Ptr<FieldObject> targetObj), (targetObj))
  GUARD(void, OnCollisionStay, (const Seq<Ptr<FieldObject>>& targetObjs), (targetObjs))
  GUARD(void, OnCollisionLeave, (Ptr<FieldObject> targetObj), (targetObj))
  MESSAGE(OnApply, (Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody), (target, msgId, msgBody))
  MESSAGE(OnRecv_arrived, (), ())
  MESSAGE(OnRecv_despawned, (), ())
};

// Two callbacks name a fallback because the defaults, 0 and false, aren't wanted: after a throw
// OnDead answers 2.0 and OnPostDead true. The bits run from 0 to 10, with OnDead at 6.
struct NpcScriptProxy final : ScriptProxy<INpcScript> {
  PROXY(NpcScriptProxy)
  OBJECT_CALLBACKS
  COLLISION_CALLBACKS
  GUARD(float, OnDead, (Ptr<FieldObject> killer), (killer), 2.0f)
  GUARD(bool, OnPostDead, (), (), true)
  GUARD(void, OnLevelChanged, (), ())
  GUARD(void, OnRegisterBTEnvironmentVariables, (Ptr<IESObject> dataTable), (dataTable))
  GUARD(void, OnAddAggro, (int32_t targetHandle, double aggroValue), (targetHandle, aggroValue))
};

// CheckEquip answers FAILED once it has thrown, so a broken script refuses the item; the default
// would be whichever response has the value 0.
struct PlayerScriptProxy final : ScriptProxy<IPlayerScript> {
  PROXY(PlayerScriptProxy)
  OBJECT_CALLBACKS
  GUARD(void, OnChangeLevel, (double prev, double next), (prev, next))
  GUARD(GameCommon::EquipResponse, CheckEquip, (int32_t slotId, Ptr<ItemInstance> item), (slotId, item), GameCommon::EquipResponse::FAILED)
  GUARD(void, OnChangeStatusPoint, (), ())
  GUARD(void, AfterResurrection, (), ())
  GUARD(void, UpdateDisplaySlotBuffs, (), ())
};

// Made of the two shared groups alone, with bits 0 to 5.
struct StaticNpcScriptProxy final : ScriptProxy<IStaticNpcScript> {
  PROXY(StaticNpcScriptProxy)
  OBJECT_CALLBACKS
  COLLISION_CALLBACKS
};

}  // namespace
}  // namespace Proxies

// Ties an interface to its proxy. The general template has no body, so a kind without an OFFER
// line fails to build instead of going unguarded.
template <class Script>
struct ProxyOf;

template <class Script>
std::unique_ptr<Script> Guarded(std::unique_ptr<Script> script) {
  // Type is looked up when the template is instantiated, so the specialisations can come further
  // down.
  return std::make_unique<typename ProxyOf<Script>::Type>(std::move(script));
}

// Null both when the engine has no script provider and when the provider has no such class; the
// callers treat the two alike.
static Ptr<const ScriptClass> FindScript(GameEngine& engine, std::string_view category, std::string_view className) {
  const auto scripts = engine.ScriptProvider();
  return scripts ? scripts->GetScriptFunc(category, className) : nullptr;
}

// Makes the object as the common Interface and narrows it to the Script that was asked for, then
// puts it behind its proxy.
template <class Script>
static std::unique_ptr<Script> NewScript(const ScriptClass& found) {
  using Interface = typename Script::Interface;
  // Owned at once, so that a script of the wrong kind is destroyed on the early return.
  std::unique_ptr<Interface> made(found.New<Interface>());
  // Scripts of dungeons have the same category as those of maps.
  auto* script = dynamic_cast<Script*>(made.get());
  // The class exists but doesn't implement this interface, such as a plain map's script that is
  // asked for as an IDungeonMapScript. This is logged, while a name that isn't found gives null
  // without a log line.
  if (!script) {
    Logger::Log::Error("GetScriptFunc", "{0} is a script of another kind.", found.Name);
    return nullptr;
  }
  // Given up only after the cast has succeeded; released earlier, an object of the wrong kind
  // would leak. The new unique_ptr takes it over directly.
  made.release();
  return Guarded(std::unique_ptr<Script>(script));
}

template <class Script>
std::unique_ptr<Script> NewScript(GameEngine& engine, std::string_view className) {
  // The category comes from the interface, so callers give only the name.
  const auto found = FindScript(engine, Script::Category, className);
  return found ? NewScript<Script>(*found) : nullptr;
}

#define OFFER(Script, Proxy)                                         \
  template <>                                                        \
  struct ProxyOf<Script> {                                           \
    using Type = Proxies::Proxy;                                     \
  };                                                                 \
  template std::unique_ptr<Script> Guarded(std::unique_ptr<Script>); \
  template std::unique_ptr<Script> NewScript(GameEngine&, std::string_view)

// The header merely declares the templates, so these instantiations are what other source files
// link against. They have to stand above NewOneOf and its use, as a specialisation of ProxyOf must
// come before the first use that would instantiate it.
OFFER(IAbilityScript, AbilityScriptProxy);
OFFER(IBuffScript, BuffScriptProxy);
OFFER(ICardScript, CardScriptProxy);
OFFER(ICollectingResourceScript, CollectingResourcesScriptProxy);
OFFER(ICompanionScript, CompanionScriptProxy);
OFFER(IDungeonMapScript, DungeonMapScriptProxy);
OFFER(IFamilyBuffScript, FamilyBuffScriptProxy);
OFFER(IFamilyItemScript, FamilyItemScriptProxy);
OFFER(IFellowScript, FellowScriptProxy);
OFFER(IFieldMapScript, FieldMapScriptProxy);
OFFER(IFieldSkillScript, FieldSkillScriptProxy);
OFFER(IItemScript, ItemScriptProxy);
OFFER(IJobScript, JobScriptProxy);
OFFER(INpcScript, NpcScriptProxy);
OFFER(IPlayerScript, PlayerScriptProxy);
OFFER(ISkillScript, SkillScriptProxy);
OFFER(IStanceScript, StanceScriptProxy);
OFFER(IStaticNpcScript, StaticNpcScriptProxy);
OFFER(IVidaruScript, VidaruScriptProxy);

// Tries the kinds in turn and stops at the first whose category matches. The comma expression
// yields true whatever NewScript returned, so a match that comes back null ends the search too.
// Without a match the result is null.
template <class... Scripts>
static std::unique_ptr<IFieldObjectScript> NewOneOf(const ScriptClass& found) {
  std::unique_ptr<IFieldObjectScript> script;
  ((found.Category == Scripts::Category && (script = NewScript<Scripts>(found), true)) || ...);
  return script;
}

// The kind is known only at run time here, so the category of the class picks one of five
// interfaces. A new kind of field object has to join this list as well as the OFFER lines,
// otherwise its category gives null.
std::unique_ptr<IFieldObjectScript> NewScript(GameEngine& engine, std::string_view category, std::string_view className) {
  const auto found = FindScript(engine, category, className);
  return found ? NewOneOf<ICollectingResourceScript, IFieldSkillScript, INpcScript, IPlayerScript, IStaticNpcScript>(*found) : nullptr;
}

}  // namespace ZoneServerLib::Scripting
