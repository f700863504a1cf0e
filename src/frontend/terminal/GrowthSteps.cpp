// How the hero grows and arms itself.
#include <algorithm>

#include "base/Format.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/ItemHelper.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Session.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Item.h"

namespace Terminal {

using namespace ClientLib;
using namespace Packet::Message;
using IES::IESTableManager::GetClass;

namespace {

constexpr char kCloak[] = "Cloak";

int32_t AttackPower(const Session& session) { return session.Client.Player->GetIntOrDefault("AttackPower"); }

// For what a step can't do without: it throws instead of returning null, so callers needn't check.
// SocketCard looks for the cloak itself, because there a missing one is no failure.
Ref<ItemInstance> FindItem(Session& session, const char* className) {
  const auto item = session.Client.ItemInventory->FindByClassName(className);
  if (!item) throw Failure(Format("The hero has no {0}.", className));
  return item;
}

Ptr<IES::IESClass> RowOf(const Session& session) { return GetClass("PC", session.Client.Player->ClassName()); }
// Slot 0 is a real slot, the weapon's, so only a negative one means that the item isn't worn.
bool IsWorn(const Session& session, ItemInstance& item) { return session.Client.Character->SlotOf(&item) >= 0; }

// The one in his hand, else the best that his job may use: the first sword goes in the course of the story.
Ref<ItemInstance> FindWeapon(Session& session) {
  using namespace Behaviors::ItemHelper;
  Ref<ItemInstance> best;
  for (const auto& item : *session.Client.ItemInventory) {
    // Only items whose slots begin at 0 are weapons for this purpose, and of these only the ones
    // that the current job can wear.
    if (item->EquipSlotRange.min != 0 || !IsAvailableEquip(item.get(), session.Client.Character->Job())) continue;
    // A worn weapon ends the search at once, even if a better one has been seen before it or would
    // come after it.
    if (IsWorn(session, *item)) return item;
    // Only a higher score replaces the best so far, so of two equal weapons the earlier one stays.
    if (!best || GetItemOverAllPoint(*item->BaseClass) > GetItemOverAllPoint(*best->BaseClass)) best = item;
  }
  if (!best) throw Failure("The hero has no weapon.");
  return best;
}

// Asks for the first slot that the item allows, which is 0 for whatever FindWeapon returns.
void PutOn(Session& session, ItemInstance& item) {
  session.Obtain(Format("change into the {0}", item.Name()), &PKS_ZC_ITEM_EQUIP::result,
                 [&] { ReqZoneItemEquip(session.Client, item.Handle, item.EquipSlotRange.min); });
}

// Waits for the attack power to grow by the change.
void Strengthen(Session& session, const Str& what, auto change) {
  const auto isRoused = [&] { return session.Client.Player->HasBuff("AttackUp"); };  // by a cry, which wears off
  bool wasRoused;
  int32_t before;
  // Repeats until 0.2 seconds pass in which neither the buff nor the power has changed. If the
  // buff ends first and the power drops a moment later, each of the two costs another round, and
  // only then is the power a fair one to compare with.
  do {  // what the cry has given goes a moment after it
    wasRoused = isRoused(), before = AttackPower(session);
    session.Run(0.2);
  } while (isRoused() != wasRoused || AttackPower(session) != before);
  change();
  // A buff that comes or goes meanwhile ends the wait too, since the comparison then says nothing.
  // If 100 and 20 from the cry made 120 before, a sword that adds 10 after the cry's end gives
  // 110, which would never exceed 120.
  session.WaitUntil("greater attack power", [&] { return AttackPower(session) > before || isRoused() != wasRoused; });
  session.Tell(Format("{0}: an attack power of {1} becomes {2}.", what, before, AttackPower(session)));
}

}  // namespace

// Raises one ability by one level. Having reached the limit or lacking the gold is told and ends
// the step in peace; a missing lesson or missing materials are a Failure.
void LearnAbility(Session& session) {
  auto& client = session.Client;
  // The first that his own job teaches in several steps, and that is seen in his properties.
  const auto lessons = IES::IESTableManager::GetByCategory("Ability", RowOf(session)->GetStringOrDefault("DefaultJob"));
  // An ability without MulStatusName would leave nothing to measure, as the effect is read from
  // the property that it names.
  const auto lesson = std::ranges::find_if(
      lessons, [](const auto& each) { return each->GetIntOrDefault("MaxLevel") > 1 && each->ContainsKey("MulStatusName"); });
  if (lesson == lessons.end()) throw Failure("Nobody teaches the hero anything.");
  const Ptr<IES::IESClass> row = *lesson;
  const Str name = IES::GetName(*row), status = row->GetString("MulStatusName");
  // Asked of the character each time, as the wait below needs the current level. An ability not
  // yet learnt counts as 0, so the first lesson is for level 1.
  const auto level = [&] {
    const auto ability = client.Character->FindAbility(row->ClassName());
    return ability ? ability->Level() : 0;
  };
  const auto effect = [&] { return client.Player->GetOrDefault(status, 0); };
  const int32_t next = level() + 1;
  // The lower of the two limits holds. With a MaxLevel of 10, a hero of level 4 can bring the
  // ability to 4; the lesson for 5 isn't asked for.
  if (next > std::min(row->GetIntOrDefault("MaxLevel"), client.Player->Level()))
    return session.Tell(Format("{0} of level {1} will do for a hero of level {2}.", name, level(), client.Player->Level()));
  Dict<int32_t, int32_t> materials;
  if (!client.ItemInventory->FindAbilityLevelUpMaterials(row, next, materials)) throw Failure("The materials for the lesson are missing.");
  const auto prices = IES::IESTableManager::GetByCategory("AbilityLevelUp", row->GetStringOrDefault("LevelUpCategory"));
  const auto price = std::ranges::find_if(prices, [&](const auto& each) { return each->GetIntOrDefault("Level") == next; });
  // A level without a row among the prices isn't held back here; the request is then sent without
  // a look at the gold.
  if (price != prices.end() && (*price)->GetIntOrDefault("CostGameMoney") > client.FamilyData->GameMoney)
    return session.Tell(Format("The hero saves up for {0}, level {1}.", name, next));
  const double before = effect();
  session.Obtain("lesson", &PKS_ZC_LEARN_ABILITY::result, [&] { ReqLearnAbility(client, row->ClassId(), materials); });
  // Waits for both, because the level comes from the character and the effect from the player
  // object, and one may change before the other.
  session.WaitUntil("effect of the lesson", [&] { return level() == next && effect() > before; });
  session.Tell(Format("The hero learns {0}, level {1}: {2} {3} becomes {4}.", name, next, status, before, effect()));
}

// With a second job at hand the hero changes to it; otherwise he acquires one, for which he needs
// the MasterLetter. Both ways end in the same wait for another job name.
void ChangeJob(Session& session) {
  auto& client = session.Client;
  const Str before = client.Player->JobName();
  const auto& jobs = client.Character->Jobs();
  // The first job in the list that isn't the current one, so with two jobs repeated calls go back
  // and forth between them.
  const auto other = std::ranges::find_if(jobs, [&](const auto& job) { return job->ClassName() != before; });
  if (other != jobs.end()) {
    session.WaitUntil(
        "peace", [&] { return !client.IsBattle; }, 60);
    session.Obtain("change of jobs", &PKS_ZC_JOB_CHANGE::result, [&] { ReqZoneJobChange(client, (*other)->Handle); });
  } else {
    if (!client.ItemInventory->FindByClassName("MasterLetter")) return session.Tell("No master has written the hero a letter yet.");
    const auto offered = IES::IESTableManager::GetByCategory("Job", RowOf(session)->GetStringOrDefault("JobCategory"));
    const auto next = std::ranges::find_if(offered, [&](const auto& job) { return job->ClassName() != before; });
    if (next == offered.end()) throw Failure("There is no other job for the hero.");
    session.Obtain("new job", &PKS_ZC_JOB_ACQUIRE::result, [&] { ReqZoneJobAcquire(client, (*next)->ClassId()); });
  }
  // The job is tested for null before the name, and the lines below rely on that when they
  // dereference it.
  session.WaitUntil("other job", [&] { return client.Character->Job() && client.Player->JobName() != before; });
  const auto& job = *client.Character->Job();
  session.Tell(Format("{0} is a {1} now: level {2}, {3} experience.", client.Player->Name, job.Name(), job.JobLevel(), job.JobExp()));
}

void EquipSword(Session& session) {
  const auto sword = FindWeapon(session);
  // A weapon already in hand comes off first. Drawing it again would otherwise raise nothing, and
  // Strengthen would wait for growth that can't come.
  if (const int32_t slot = session.Client.Character->SlotOf(sword); slot >= 0) {
    session.AwaitServices();  // items can't be moved while a change is being stored
    const int32_t armed = AttackPower(session);
    ReqZoneItemUnEquip(session.Client, slot);
    // The lower power has to have arrived as well; if Strengthen began with the armed value,
    // putting the sword back would not exceed it.
    session.WaitUntil("free hand", [&] { return !IsWorn(session, *sword) && AttackPower(session) < armed; });
  }
  Strengthen(session, Format("The hero draws the {0}", sword->Name()), [&] { PutOn(session, *sword); });
}

void SocketCard(Session& session) {
  auto& client = session.Client;
  const Ref<ItemInstance> cloak = client.ItemInventory->FindByClassName(kCloak), card = client.ItemInventory->FindByClassName("WolfCard");
  if (!cloak) return session.Tell("Only warriors and scouts set out with a cloak.");
  // Comes before the card is looked at, since Strengthen measures the card by the attack power of
  // the hero who wears the cloak.
  if (!IsWorn(session, *cloak)) PutOn(session, *cloak);
  if (!cloak->Cards.empty()) return session.Tell(Format("The {0} has its card.", cloak->Name()));
  if (!card) return session.Tell(Format("There is no card for the {0}.", cloak->Name()));
  Strengthen(session, Format("The {0} goes into the {1}", card->Name(), cloak->Name()), [&] {
    session.Obtain("card in the cloak", &PKS_ZC_CARD_ITEM_EQUIP_RESULT::Error,
                   [&] { ReqZoneCardEquip(client, cloak->Handle, card->Handle); });
    // The change counts as done only when the client's own cloak shows the card; after that
    // Strengthen waits for the power to follow.
    session.WaitUntil("card in the socket", [&] { return cloak->ExistsCard(card->ClassId()); });
  });
}

bool TakeCardOut(Session& session) {
  auto& client = session.Client;
  const auto cloak = FindItem(session, kCloak);
  if (cloak->Cards.empty()) return false;
  // Removes the first card by its Guid, while the wait below asks for no cards at all. That fits
  // SocketCard, which puts a card only into a cloak that has none.
  session.Obtain("card in return", &PKS_ZC_CARD_ITEM_EQUIP_RESULT::Error,
                 [&] { ReqZoneCardUnequip(client, cloak->Handle, cloak->Cards.front().Guid); });
  session.WaitUntil("empty socket", [&] { return cloak->Cards.empty(); });
  return true;
}

}  // namespace Terminal
