/*
 * Keeps the state of a field object from creation to disposal: identity, place, tags, components
 * and properties. The properties live in the IES object; its change event, subscribed to in the
 * constructor, refreshes the copies in watched_ and hot_ and then informs the Synchronize
 * component. Components sit in one slot per type and in lists of those that want a given call, and
 * neither may change during a pass over them. Dispose takes this apart once, components before
 * handle, tags and map.
 */
#include "zone/Objects/FieldObject.h"

#include <algorithm>

#include "base/Text.h"
#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/BitFlagsExtensions.h"
#include "rules/GameCommon/Enums.h"
#include "rules/GameCommon/FactionTable.h"
#include "rules/GameCommon/ZoneExceptions.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/FocActionAgent.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib {

namespace Prop = ServiceCommon::IESNames::PropNames;
using GameCommon::ACTIONFSMSTATE;

namespace {

constexpr std::string_view kLogger = "FieldObject";
const Sym kRadius{"Radius"}, kUpdateInterval{"UpdateInterval"}, kCheckRange{"CheckRange"};

// GetComp indexes this table by ComponentId, so the order of Components.def must match that of the
// ids.
constexpr std::string_view kComponentNames[] = {
#define COMPONENT(Space, Class, Getter) #Class,
#include "zone/Objects/Components.def"
#undef COMPONENT
};

// Compares each axis on its own: (1, 1) and (1.0009, 1.0009) are near, although their distance is
// above 0.001.
bool IsNear(Vec2 a, Vec2 b) { return std::abs(a.X - b.X) < 0.001 && std::abs(a.Y - b.Y) < 0.001; }

}  // namespace

std::shared_ptr<FieldObject> FieldObject::NewInstance(GameEngine& engine, int32_t compCapacity) {
  auto fo = std::make_shared<FieldObject>(engine);
  fo->comps_.reserve(compCapacity);
  return fo;
}

FieldObject::FieldObject(GameEngine& engine) : engine_(engine) {
  ResetTriggers();
  propertyChanges_ = IES()->PropertyValueChanged().Subscribe(
      [this](Sym name, const IESProperty& from, const IESProperty& to) { PropertyValueChanged(name, from, to); });
}

FieldObject::~FieldObject() {
  if (!disposed_) Disposed();  // what its components run may still want to take leave of it
}

void FieldObject::Dispose() {
  if (disposed_) return;
  // Set before the event, so that a listener calling Dispose again returns at once.
  disposed_ = true;
  Disposed();

  // Another object had its handle, so this one has none.
  if (Handle() == FieldMap::InvalidHandle) {
  } else if (HasTag(EFOTag::PC)) {
    IES::GUIDGroup::RemoveHandle(Handle());
  } else {
    IES::GUIDGroup::RemoveHandleTemporary(Handle());
  }
  while (!comps_.empty()) RemoveComp(compTypes_.front());
  // Cleared only after the components are gone, because their OnRemoved and OnDispose can still
  // ask for handle, tags and map.
  Handle(0);
  tags_.clear();
  map_ = nullptr;
  // Ended before ClearAll, so that nothing the clearing changes comes back through
  // PropertyValueChanged.
  propertyChanges_.End();
  IES()->ClearAll();
  watched_ = {};
  client_ = nullptr;
  ClearMsg();
  disposedScript_ = std::move(script_);
  ResetTriggers();
  hot_.position = {};
  hot_.time = hot_.lastChecked = 0;
  lookDir_ = {1, 0};
  AlreadySaved = false;
  StopSend = StopReceive = false;
  Generator.reset();
}

// Identity.

Str FieldObject::Name() {
  // A non-empty name from the Synchronize component wins over the Name property.
  if (auto sync = Synchronize())
    if (Str name = sync->Name(); !name.empty()) return name;
  return GetName(*this, Prop::Name);
}

FieldObject::Descriptor FieldObject::Desc() { return {Handle(), ClassId(), ClassName(), Name()}; }

Str FieldObject::ToString() const {
  const Str name = ContainsKey(Prop::Name) ? GetName(*this, Prop::Name) : ClassName();
  return Format("{0}({1})({2})", name.empty() ? "[UNKNOWN]" : name, Handle(), base::Join(",", tags_));
}

void FieldObject::Client(Ptr<ZoneServerLib::Client> value) {
  // Setting the same client again or null is fine. To pass the object to another client, set null
  // first.
  if (value && client_ && value != client_)
    throw InvalidOperationError(Format("FieldObject {0} already have assigned client {1}", ToString(), client_->ToString()));
  client_ = value.get();
}

// Place.

void FieldObject::Position(Vec2 value) {
  // A change below 0.001 on both axes is dropped and leaves positionChanged as it was.
  if (IsNear(value, hot_.position)) return;
  hot_.position = value;
  hot_.positionChanged = true;
}

void FieldObject::LookDirection(Vec2 value) {
  // A vector shorter than 0.001 (squared, 1e-6) gives no usable direction, so the old one stays.
  if (IsNear(value, lookDir_) || value.sqrMagnitude() < 1e-6) return;
  lookDir_ = value.Normalize();
  if (map_ && ActionAgent())
    if (auto sync = Synchronize()) sync->IsDirPksUpdated = sync->IsDirInSync = false;
}

double FieldObject::ReadRadius() {
  const double radius = GetOrDefault(kRadius, 0.5);
  // Kept only once the object has a base class. Until then the result may be just the 0.5 default,
  // which would otherwise stay until Radius itself changes.
  if (IES()->GetBaseClass()) hot_.radius = radius;
  return radius;
}

void FieldObject::Sector(Ptr<ZoneServerLib::Sector> value) {
  sector_ = value.get();
  // The coordinates are copied beside the other hot fields; -1 stands for no sector.
  hot_.sectorX = value ? value->X() : -1;
  hot_.sectorY = value ? value->Y() : -1;
}

// Tags.

void FieldObject::AddTag(EFOTag tag) { hot_.tags = Util::SetBitFlags(hot_.tags, static_cast<int32_t>(tag)); }
void FieldObject::RemoveTag(EFOTag tag) { hot_.tags = Util::UnsetBitFlags(hot_.tags, static_cast<int32_t>(tag)); }
bool FieldObject::HasTag(std::string_view tag) { return std::find(tags_.begin(), tags_.end(), tag) != tags_.end(); }
// Text tags are a list of their own, apart from the EFOTag bits in hot_.tags. The check keeps each
// tag in it once.
void FieldObject::AddTag(std::string_view tag) {
  if (!HasTag(tag)) tags_.emplace_back(tag);
}
void FieldObject::RemoveTag(std::string_view tag) { std::erase(tags_, tag); }

// Components.

void FieldObject::AddComp(ComponentId type, void* place, std::unique_ptr<FOComponent> comp, Components::Hooks hooks) {
  // One slot per type, null while absent, so an object holds at most one component of a type.
  void*& slot = places_[static_cast<size_t>(type)];
  if (slot) ThrowDuplicateKey();
  if (compPasses_) throw InvalidOperationError("A component can't be added while the object passes a call to all of them.");
  FOComponent& added = *comp;
  // comps_ and compTypes_ run in parallel: the same index must mean the same component in both, as
  // RemoveComp and GetComp rely on it.
  comps_.push_back(std::move(comp));
  compTypes_.push_back(type);
  slot = place;
  // Only components that override a hook enter its list, so a pass skips the empty base functions.
  if (hooks.update) updated_.push_back(&added);
  if (hooks.lateUpdate) lateUpdated_.push_back(&added);
  if (hooks.receive) receivers_.push_back(&added);
  // Parent and lists are complete before OnAdded, which may therefore use Parent() or look up its
  // own component.
  added.parent_ = this;
  added.OnAdded();
}

bool FieldObject::RemoveComp(ComponentId type) {
  void*& slot = places_[static_cast<size_t>(type)];
  if (!slot) return false;
  if (compPasses_) throw InvalidOperationError("A component can't be removed while the object passes a call to all of them.");
  const auto at = std::find(compTypes_.begin(), compTypes_.end(), type) - compTypes_.begin();
  // Kept until the object's end, because the call may come from the component itself.
  FOComponent* comp = removedComps_.emplace_back(std::move(comps_[at])).get();
  comps_.erase(comps_.begin() + at);
  compTypes_.erase(compTypes_.begin() + at);
  // Emptied before OnRemoved, so that a repeated removal from there finds nothing and returns
  // false.
  slot = nullptr;
  for (auto* list : {&updated_, &lateUpdated_, &receivers_}) std::erase(*list, comp);
  comp->OnRemoved();
  comp->Dispose();
  // Cleared last, because OnRemoved, OnDispose and the listeners of Disposed may still need the
  // parent.
  comp->parent_ = nullptr;
  return true;
}

FOComponent* FieldObject::GetComp(std::string_view name) const {
  for (size_t i = 0; i < comps_.size(); ++i)
    if (kComponentNames[static_cast<size_t>(compTypes_[i])] == name) return comps_[i].get();
  Logger::Log::Debug(kLogger, "Component '{0}' does not exist", name);
  return nullptr;
}

// Properties.

void FieldObject::PropertyValueChanged(Sym name, const IESProperty& from, const IESProperty& to) {
  if (name == Prop::HP) {
    watched_.hp = to;
  } else if (name == Prop::MoveSpeed) {
    watched_.moveSpeed = to;
  } else if (name == Prop::Faction) {
    watched_.faction = to;
    // The symbol is derived from the faction's text, so it goes stale together with it;
    // FactionName() makes it anew.
    watched_.factionName = {};
  } else if (name == kUpdateInterval) {
    watched_.updateInterval = to;
  } else if (name == kCheckRange) {
    watched_.checkRange = to;
  } else if (name == kRadius) {
    // Discards the cached radius; ReadRadius stores the next one.
    hot_.radius = -1;
  }
  // Told after the copies are refreshed, so that whatever it reads back from this object is the
  // new value.
  if (auto sync = Synchronize()) sync->PropertyValueChanged(name, from, to);
}

// Fills the copy on first use; from then on PropertyValueChanged keeps it current. If the object
// lacks the property, the copy stays empty and each call looks again.
const IESProperty& FieldObject::Watch(IESProperty Watched::*value, Sym name) {
  IESProperty& watched = watched_.*value;
  if (IESProperty::IsEmpty(watched)) watched = GetPropertyOrEmpty(name);
  return watched;
}

bool FieldObject::HasHP() { return !IESProperty::IsEmpty(Watch(&Watched::hp, Prop::HP)); }

// Reading can write: with HP 120 and MaxHP 100 it sets HP to 100, raising a property change, and
// returns 100. As MaxHP defaults to 1, an object without that property is cut to 1.
double FieldObject::HP() {
  const double hp = Watch(&Watched::hp, Prop::HP).Get(), max = MaxHP();
  if (hp <= max) return hp;
  Set(Prop::HP, max);
  return max;
}

void FieldObject::HP(double value) {
  // Once HP is at or below 0, another such value changes nothing and raises no event. From 10, a
  // value of -5 is stored as it is; a following -8 is ignored. The upper limit is applied by the
  // getter.
  if (value <= 0 && GetOrDefault(Prop::HP) <= 0) return;
  Set(Prop::HP, value);
}

double FieldObject::MaxHP() { return GetOrDefault(Prop::MaxHP, 1); }
void FieldObject::MaxHP(double value) { Set(Prop::MaxHP, value); }
double FieldObject::MP() { return Get(Prop::MP); }
void FieldObject::MP(double value) { Set(Prop::MP, value); }
double FieldObject::MaxMP() { return Get(Prop::MaxMP); }
void FieldObject::MaxMP(double value) { Set(Prop::MaxMP, value); }
int32_t FieldObject::Level() { return GetInt(Prop::Level); }
int32_t FieldObject::StatusPoint() { return GetInt(Prop::StatusPoint); }
void FieldObject::StatusPoint(int32_t value) { Set(Prop::StatusPoint, value); }
int64_t FieldObject::Exp() { return GetIntOrDefault(Prop::Exp); }
Str FieldObject::CollisionRelation() { return GetStringOrDefault("CollisionRelation"); }
double FieldObject::MoveSpeed() { return Watch(&Watched::moveSpeed, Prop::MoveSpeed).Get(); }
double FieldObject::CheckRange() {
  // Most objects have none, but each frame reads it.
  IESProperty& range = watched_.checkRange;
  // Stores the default too, where Watch would keep an empty value and search again at every call.
  if (IESProperty::IsEmpty(range)) range = GetOrDefault(kCheckRange);
  return range.Get();
}

bool FieldObject::HasFaction() { return ContainsKey(Prop::Faction); }

Str FieldObject::Faction() {
  // Dispose has cleared the properties, so there is no faction left to read.
  if (disposed_) throw FactionException(Format("({0}/{1}) faction prop is null", IES()->IdSpace(), ClassName()));
  return Watch(&Watched::faction, Prop::Faction).GetString();
}

void FieldObject::Faction(std::string_view value) {
  // Refused before anything is set, so an unknown name leaves the old faction in place.
  if (GameCommon::FactionTable::GetFactionID(value) == -1) throw Error(Format("Invalidate Faction name. {0}", value));
  Set(Prop::Faction, value);
  // A player character on a map hands its faction on to the equipped fellow; without a map only
  // its own changes.
  if (!HasTag(EFOTag::PC) || !map_) return;
  if (auto fellows = FellowInventory())
    if (const auto fellow = fellows->EquipFellowFO()) fellow->Faction(value);
}

Sym FieldObject::FactionName() {
  if (!watched_.factionName) watched_.factionName = IES::Key(Faction()).Name();
  return watched_.factionName;
}

int32_t FieldObject::FactionId() { return GameCommon::FactionTable::GetFactionID(Faction()); }

int32_t FieldObject::Title() { return GetIntOrDefault(Prop::CharacterTitle); }

void FieldObject::Title(int32_t value) {
  // The former title's object goes first, so that its CP values don't remain beside those of the
  // new one. Changing from title 3 to 5 removes the child made for 3 and adds one made from row 5;
  // 0 only removes.
  if (titleObject_) {
    IES()->RemoveChild(titleObject_);
    titleObject_ = nullptr;
  }
  if (value != 0) {
    if (const auto row = IES::IESTableManager::GetClass("CharacterTitle", value)) {
      titleObject_ = Ref<IESObject>::New(row);
      for (const auto& [name, amount] : GetStringIntDictionary(*row, "CP")) titleObject_->Set(name, amount);
      IES()->AddChild(titleObject_);
    } else {
      Logger::Log::Error(kLogger, "Title - not found characterTitle : {0}", value);
    }
  }
  // Stored even if the table has no such row; the object then carries the number but no title
  // child.
  Set(Prop::CharacterTitle, value);
}

Dict<int32_t, int32_t> FieldObject::ContributionList() {
  // Made on the first request, so an object that is never asked holds none.
  if (contributionList_.IsNull()) {
    contributionList_ = Dict<int32_t, int32_t>(empty);
    contributionList_.Share();
  }
  return contributionList_;
}

bool FieldObject::IsAlive() {
  const auto agent = ActionAgent();
  // What has no action state machine or no HP can't die, so it counts as alive.
  if (!agent || !agent->ActionFsm() || !HasHP()) return true;
  // Both must hold: an object whose HP has reached 0 is no longer alive even before its state
  // turns to DEAD.
  return agent->ActionFsm()->StateKey() != ACTIONFSMSTATE::DEAD && HP() > 0;
}

}  // namespace ZoneServerLib
