/*
 * Keeps the family's fellows and puts the summoned one on the player's map as a character. Being
 * summoned has two levels: summonedId_ is the service's state and outlasts a change of map, while
 * the character is created on entering a map and removed on leaving it. CreateFellow joins the two
 * by handing the new character's handle to the fellow, and EquipFellow gives a fellow only once it
 * counts as equipped. OnUpdate drains stamina, saves or dismisses the fellow, and then sends the
 * changes gathered through hasChanges_.
 */
#include "zone/Items/FocFamilyFellowInventory.h"

#include <algorithm>

#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/PropertyDictionaryView.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "services/WebGameService/Partners.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/Client.h"
#include "zone/Items/FamilyBuffInstance.h"
#include "zone/Items/FellowInstance.h"
#include "zone/Items/FocFamilyBuffInventory.h"
#include "zone/Items/FocFellow.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/FieldMapExtensions.h"

namespace ZoneServerLib::Components::Family {

using namespace Packet::Message;
using IES::IESTableManager::GetClass;

static constexpr std::string_view kLogger = "FocFamilyFellowInventory";
static constexpr double kSummonRadius = 2.5;

FocFamilyFellowInventory::FocFamilyFellowInventory() : possession_("FellowInventory") {}
FocFamilyFellowInventory::~FocFamilyFellowInventory() = default;

void FocFamilyFellowInventory::OnAdded() { possession_.Attach(*Parent()); }
void FocFamilyFellowInventory::OnDispose() { fellows_.clear(); }

// The list.

FocFamilyFellowInventory::FellowPtr FocFamilyFellowInventory::Get(int32_t classId) const {
  // The list holds one fellow of each class, so the class id serves as the key.
  const auto found = std::ranges::find(fellows_, classId, [](const auto& fellow) { return fellow->ClassId(); });
  return found == fellows_.end() ? nullptr : *found;
}

void FocFamilyFellowInventory::Make(const FellowData& data) {
  // An unknown class is logged and skipped, so the list may end up shorter than the service's.
  if (const auto row = GetClass("Fellow", data.ClassId)) {
    fellows_.push_back(std::make_shared<FellowInstance>(*this, *row, data));
    return;
  }
  const auto client = Parent()->Client();
  Logger::Log::Error(kLogger, "[{0}]{1} - not found fellow class in FellowTable : {2}", client ? client->FamilyName() : Str(),
                     client ? client->CharacterName : Str(), data.ClassId);
}

void FocFamilyFellowInventory::Load(int32_t equipFellow, const Seq<FellowData>& fellows) {
  fellows_.clear();
  for (const FellowData& data : fellows) {
    // The last record of a class wins. Get returns null for a new class, and erasing null removes
    // nothing, as the list holds no null pointers.
    std::erase(fellows_, Get(data.ClassId));
    Make(data);
  }
  // Has to follow the loop, because Contains searches the new list. An id without a fellow becomes
  // 0, so nothing is summoned later.
  summonedId_ = Contains(equipFellow) ? equipFellow : 0;
  possession_.Sum(fellows_);
}

void FocFamilyFellowInventory::Add(const Seq<FellowData>& fellows) {
  if (fellows.empty()) return;
  // Unlike in Load, the fellow that is there already wins, and its state is kept.
  for (const FellowData& data : fellows)
    if (!Contains(data.ClassId)) Make(data);
  possession_.Sum(fellows_);
  Parent()->RecalcByQueue({ScriptMsg::recalcStat});
}

void FocFamilyFellowInventory::Clear() {
  fellows_.clear();
  summonedId_ = 0;
  possession_.Clear();
  Parent()->RecalcByQueue({ScriptMsg::recalcStat});
  // Built here because SendFellows sends no packet for an empty list, and the client would keep
  // showing the old fellows.
  PKS_ZC_FAMILY_FELLOWS none;
  none.Loaded = true;
  Parent()->SendPacket(none);
}

// `loaded`: sends all fellows; else only changed ones.
void FocFamilyFellowInventory::SendFellows(bool loaded) {
  // Reset before the loop, so a change that is reported while the list is being built leads to
  // another packet instead of being lost.
  hasChanges_ = false;
  PKS_ZC_FAMILY_FELLOWS list;
  list.Loaded = loaded;
  for (const auto& fellow : fellows_)
    if (loaded || fellow->PacketUpdate()) list.Fellows.Add(fellow->PacketInfo());
  if (!list.Fellows.empty()) Parent()->SendPacket(list);
}
void FocFamilyFellowInventory::OnEnterWorld() { SendFellows(true); }

// The summoned fellow.

Ptr<FocFamilyFellowInventory::FellowInstance> FocFamilyFellowInventory::EquipFellow() {
  // The id alone isn't enough: on a map that allows no fellows it stays set, but CreateFellow
  // returns before Equip.
  const FellowPtr fellow = summonedId_ ? Get(summonedId_) : nullptr;
  return fellow && fellow->Equipped() ? fellow.get() : nullptr;
}
int32_t FocFamilyFellowInventory::EquipFellowHandle() {
  const auto fellow = EquipFellow();
  return fellow ? fellow->FOHandle() : 0;
}
Ptr<FellowInstance> FocFamilyFellowInventory::EquipFellowInst() { return EquipFellow(); }

Ptr<FieldObject> FocFamilyFellowInventory::CharacterOf(const FellowInstance& fellow) {
  const auto map = Parent()->CurrentMap();
  // Searches the player's present map, so the result is null between maps and when the fellow has
  // no handle.
  return map && fellow.FOHandle() ? map->GetFieldObject(fellow.FOHandle()) : nullptr;
}
Ptr<FieldObject> FocFamilyFellowInventory::EquipFellowFO() {
  const auto fellow = EquipFellow();
  return fellow ? CharacterOf(*fellow) : nullptr;
}

void FocFamilyFellowInventory::Resurrect() {
  if (const auto character = EquipFellowFO()) character->Fellow()->Resurrect();
}
void FocFamilyFellowInventory::AddExpByHunt(int64_t from, int64_t to, int32_t added) {
  if (const auto fellow = EquipFellow()) fellow->OnAddExp(added, "OnAddExpByHunt");
}

void FocFamilyFellowInventory::AddTempFellow(int32_t handle) {
  // A handle is kept once, however often a script lends it; leaving the map empties the list.
  if (std::ranges::find(tmpFellowHandles_, handle) == tmpFellowHandles_.end()) tmpFellowHandles_.push_back(handle);
}

// The summoned fellow's character.

bool FocFamilyFellowInventory::IsUsable() const {
  const auto map = Parent()->CurrentMap();
  const auto dungeon = map ? map->AsDungeonMap() : nullptr;
  const auto row = dungeon ? dungeon->DungeonClass() : nullptr;
  // Maps that aren't dungeons allow fellows. A dungeon needs a class row with UseFellow set, so
  // one without a row refuses them, as does having no map.
  return map && (!dungeon || (row && row->GetBoolOrDefault("UseFellow")));
}

// False if there is no place for it, or the map allows no fellows: the next map then tries again.
bool FocFamilyFellowInventory::CreateFellow() {
  // Uses the id and not EquipFellow, which is still null before the character exists.
  const FellowPtr fellow = Get(summonedId_);
  if (!fellow || !IsUsable()) return false;
  FieldObject& player = *Parent();
  // IsUsable has made sure that there is a map, so this must stay below that check.
  FieldMap& map = *player.CurrentMap();
  const auto row = GetClass("Npc", fellow->GetStringOrDefault("SpawnName"));
  PosInfo place;
  place.angle = ToInt(Util::MATH::VecToDegree(player.LookDirection()));
  if (!row || !map.FindRandomPointAroundCircle({player.Position(), 0}, kSummonRadius, place.pos)) return false;
  // The settings keep just a pointer to these values, so they must live until AddFieldObject has
  // returned. They give the character the fellow's own level, rank and stamina from the start.
  IES::PropertyDictionaryView early{
      {"Level", fellow->Level()},     {"Exp", fellow->Exp()},
      {"Rank", fellow->Rank()},       {"BaseResurrectionCoolDown", fellow->GetIntOrDefault("BaseResurrectionCoolDown")},
      {"Stamina", fellow->Stamina()}, {"FellowId", fellow->ClassId()}};
  FOCreationSettings settings;
  settings.OverridingPropertiesEarly = &early;
  const auto character = FieldMapExtensions::AddFieldObject(map, "Npc", row, place, &settings);
  if (!character) return false;
  character->Fellow()->Recruited(player.Handle(), fellow->ClassId(), fellow->Rank());

  auto buffs = player.FamilyBuffInventory();
  // The token's factor doesn't count in instance zones. There, without a token, or with a token
  // that lacks the property, stamina is used at the factor 1.
  const auto token = buffs && !map.IsInstanceZone() ? buffs->Token() : nullptr;
  fellow->Equip(character->Handle(), !map.IsInstanceZone(), token ? token->GetIntOrDefault("MulConsumeFellowStamina", 1) : 1);
  // Follows Equip, which is given the handle that this packet reports.
  Announce(*fellow);
  return true;
}

void FocFamilyFellowInventory::Announce(FellowInstance& fellow) {
  PKS_ZC_FELLOW_SUMMON packet;
  packet.isSummon = true;
  packet.fellowId = fellow.ClassId();
  packet.fellowHandle = fellow.FOHandle();
  packet.fellowStamina = fellow.Stamina();
  Parent()->SendPacket(packet);
}

void FocFamilyFellowInventory::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (msgId == ServerMsg::enteredMap) {
    CreateFellow();
  } else if (msgId == ServerMsg::leavingmap) {
    // Must happen while the old map is still the player's current one, since the character is
    // looked up there. summonedId_ stays, so the next map creates the fellow again.
    if (const auto character = EquipFellowFO()) character->CurrentMap()->RemoveFieldObject(*character, true);
    ClearTempFellow();
  }
}

void FocFamilyFellowInventory::SummonNpc(FieldObject& npc) {
  const auto map = Parent()->CurrentMap();
  const auto mobility = npc.Mobility();
  PathFinder::NavigationPoint place;
  // Without a map, mobility or a free point within the radius the character stays where it is.
  if (map && mobility && map->FindRandomPointAroundCircle({Parent()->Position(), 0}, kSummonRadius, place))
    mobility->WarpToDest(place.Point2D(), Parent()->LookDirection());
}

void FocFamilyFellowInventory::OnUpdate(double elapsedTime) {
  if (EquipFellow()) {
    // Save takes a shared pointer, which EquipFellow doesn't give.
    const FellowPtr fellow = Get(summonedId_);
    // Both calls are made before the branches, so that each gets the elapsed time at every tick;
    // joined with || in the condition, the second would miss time whenever the first was true.
    const bool isSaveDue = fellow->IsSaveDue(elapsedTime), isWeaker = fellow->LoseStamina(elapsedTime);
    // At 1 the fellow counts as exhausted: a loss from 2 to 1 dismisses it, one from 5 to 4 just
    // saves it.
    if (isWeaker && fellow->Stamina() <= 1) {
      Unsummon(UnsummonType::ShortageStamina);
    } else if (isSaveDue || isWeaker) {
      Save(fellow);
    }
  }
  // Stands last, so the changes of this tick go out in one packet.
  if (hasChanges_) SendFellows(false);
}

}  // namespace ZoneServerLib::Components::Family
