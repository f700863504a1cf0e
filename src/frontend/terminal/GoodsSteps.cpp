// What the hero wins, makes, uses up and sells.
#include <algorithm>
#include <optional>

#include "client/Account/Character.h"
#include "client/Account/CraftInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/Targeting.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Session.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Item.h"

namespace Terminal {

using namespace ClientLib;
using namespace Packet::Message;

namespace {

int32_t Count(const Session& session, std::string_view item) { return session.Client.ItemInventory->GetStackCountByClassName(item); }
int32_t Money(const Session& session) { return session.Client.FamilyData->GameMoney; }

// Until nothing is left of it.
void MineVein(Session& session) {
  const auto vein = session.FindNearest("ore vein", [](const FieldObject& fo) { return fo.Category() == "Mine"; });
  // The wait looks the vein up by its handle each time, so a vein that the client no longer knows
  // counts as mined out.
  const int32_t handle = vein->Handle;
  ClickOnTarget(session.Client, vein);
  session.WaitUntil(
      "end of the vein",
      [&] {
        // A dead hero ends the wait too; otherwise it would go on until the limit of 60, though
        // nobody is mining any more.
        const auto left = session.Client.GetFieldObject(handle);
        return !left || !left->IsAlive() || !session.Client.Player->IsAlive();
      },
      60);
  if (!session.Client.Player->IsAlive()) return session.Resurrect();
  session.Run(0.1);  // the last ore comes a moment later
  session.Tell(Format("There are {0} ores now.", Count(session, "Ore")));
}

// The count is checked only between veins, so the hero may end up with more than was asked for. A
// vein that cost him his life is simply followed by the next.
void HaveOre(Session& session, int32_t count) {
  while (Count(session, "Ore") < count) MineVein(session);
}

// By one that doesn't win.
void GetHurt(Session& session) {
  const auto isHurt = [&session] { return session.Client.Player->HP() < session.Client.Player->MaxHP(); };  // who is another in each land
  // A hero who is hurt already doesn't fight at all. A win without a scratch leads to the next
  // wolf, and after a defeat the HP of the hero who has got up decide.
  while (!isHurt())
    if (!session.Fight(session.FindMonster("Wolf"))) session.Resurrect();
}

// False if the step fails. That is no refusal: it has used up the ore, and perhaps taken the last step back.
bool TryReinforce(Session& session, const ItemInstance& item) {
  using enum PKS_ZC_ITEM_REINFORCE_RESULT::EError;
  // Empty means that no answer has come yet. The handler below fills it, and each new request
  // empties it first, so that an old refusal isn't taken for the new answer.
  std::optional<PKS_ZC_ITEM_REINFORCE_RESULT::EError> answer;
  // Declared after the answer, so it is destroyed before the variable that its handler writes to.
  const auto listening = session.Client.OnPacketReceived.Subscribe([&](const Packet::PacketHandler::PacketHandledEventArgs& args) {
    if (const auto* result = dynamic_cast<const PKS_ZC_ITEM_REINFORCE_RESULT*>(args.Packet.get())) answer = result->Error;
  });
  // An empty answer differs from both values, so the first pass always asks. Tries 5 to 1 send a
  // request each; if the fifth is refused as well, the pass with 0 throws the last error.
  for (int32_t tries = 5; answer != SUCCESS && answer != FAILED_RATE; --tries) {  // what is just being stored has to wait
    if (tries == 0) throw Failure(Format("There was no reinforcement: {0}", *answer));
    if (answer) session.Run(1);
    answer.reset();
    Dict<int32_t, int32_t> materials;
    // The search is repeated for each request, since the inventory may have changed during the
    // pause. Its result isn't looked at: ReinforceSword calls this only after the same search has
    // succeeded.
    session.Client.ItemInventory->FindReinforceMaterials(&item, materials);
    ReqZoneItemReinforce(session.Client, item.Handle, materials);
    session.WaitUntil("reinforcement", [&] { return answer.has_value(); });
  }
  if (answer == FAILED_RATE) session.Tell("The iron was too cold.");
  session.Run(1);  // word of what it took follows
  return answer == SUCCESS;
}

}  // namespace

// Plays both sources in turn, first slimes until the count changes, then a vein, and fills up from
// veins to the 6 ores that later steps can draw on.
void WinOre(Session& session) {
  constexpr int32_t kPlenty = 50;  // each day has only so much
  const int32_t before = Count(session, "Ore");
  if (before >= kPlenty) return session.Tell(Format("{0} ores are enough for tonight.", before));
  // Ten fights at most, and a lost one counts as well. The second that runs after each gives the
  // loot time to arrive before the count is compared.
  for (int32_t tries = 10; Count(session, "Ore") == before; --tries) {
    if (tries == 0) throw Failure("No slime had ore.");
    if (!session.Fight(session.FindMonster("test_slime"))) session.Resurrect();
    session.Run(1);
  }
  MineVein(session);
  HaveOre(session, 6);
}

void BrewPotion(Session& session) {
  // Held, as the client forgets it if the connection ends meanwhile.
  const Ref<CraftRecipeInfo> recipe(session.Client.CraftInventory->GetCraftByResultItemName("Potion"));
  if (!recipe) throw Failure("The hero doesn't know how to brew a potion.");
  HaveOre(session, recipe->GetIntOrDefault("Material1Count"));

  // Noted only after the ore is there, as fights and veins on the way may change the hero's goods.
  // From here on the brewing alone should make the difference: with 2 potions, 100 gold and a cost
  // of 30, it must leave 3 potions and 70 gold.
  const int32_t potions = Count(session, "Potion"), money = Money(session);
  session.Obtain("potion", &PKS_ZC_ITEM_CRAFT_RESULT::result, [&] { ReqZoneItemCraft(session.Client, recipe->ClassId(), 1); });
  session.Expect("Potions", potions + 1, Count(session, "Potion"));
  session.Expect("Gold", money - recipe->GetIntOrDefault("CostGameMoney"), Money(session));
}

void DrinkPotion(Session& session) {
  ItemInventory& items = *session.Client.ItemInventory;
  if (!items.FindByClassName("Potion")) BrewPotion(session);
  GetHurt(session);
  // Looked up anew at each use instead of being kept, because time passes and fights take place
  // between the uses.
  const auto potion = [&] { return items.FindByClassName("Potion"); };
  session.WaitUntil("thirst", [&] { return items.CheckItemCooldown(potion()->CooldownGroup()); });

  const int32_t potions = Count(session, "Potion");
  // Set inside the request, after the last GetHurt, so that relief is measured from the moment of
  // drinking. Any rise above it will do.
  float hp = 0;
  session.Obtain("drink", &PKS_ZC_ITEM_USE_RESULT::result, [&] {
    GetHurt(session);  // he may have recovered meanwhile
    hp = session.Client.Player->HP();
    items.UseConsumeItem(potion());
  });
  session.Expect("Potions", potions - 1, Count(session, "Potion"));
  session.WaitUntil("relief", [&] { return session.Client.Player->HP() > hp; });
  session.Tell(Format("The potion helps: {0} HP have become {1}.", hp, session.Client.Player->HP()));
}

void ReinforceSword(Session& session) {
  const ItemInventory& items = *session.Client.ItemInventory;
  const int32_t* held = session.Client.Character->EquipSlots().Find(0);
  // What is in slot 0 comes first; with that slot empty, the first item of the group Weapon is
  // taken. The pointer leads into the client's equipment, so it is used only here, before the
  // session runs on.
  const auto isIt = [&](const auto& item) { return held ? item->Handle == *held : item->GetStringOrDefault("Group") == "Weapon"; };
  const auto weapon = std::ranges::find_if(items, isIt);
  if (weapon == items.end()) throw Failure("The hero has no weapon.");
  const Ref<ItemInstance> item = *weapon;
  int32_t level = 0;
  do {
    // An item without this property counts as 1 and passes; only a durability of exactly 0 ends
    // the step.
    if (item->GetIntOrDefault("Durability", 1) == 0) return session.Tell(Format("Another failure would break the {0}.", item->Name()));
    Dict<int32_t, int32_t> materials;
    // A search that fails has two meanings: null materials say that there is no further
    // reinforcement, others that something is still missing. For the latter up to five veins are
    // mined, with a new search after each.
    for (int32_t tries = 5; !items.FindReinforceMaterials(item.get(), materials); --tries) {
      if (materials.IsNull()) return session.Tell(Format("The {0} can't get any better.", item->Name()));
      if (tries == 0) return session.Tell(Format("What the {0} takes isn't found in the meadow.", item->Name()));
      MineVein(session);
    }
    // Read anew in each round, as a failure may lower it. If an item at 3 falls back to 2, the
    // next success has to lead to 3, not to 4.
    level = item->GetIntOrDefault("Reinforce");
  } while (!TryReinforce(session, *item));
  session.Expect(Format("Reinforcements of the {0}", item->Name()), level + 1, item->GetIntOrDefault("Reinforce"));
}

void SellItem(Session& session) {
  HaveOre(session, 1);
  const auto ore = [&] { return session.Client.ItemInventory->FindByClassName("Ore"); };
  const int32_t price = ore()->GetIntOrDefault("SellPrice");
  // Taken after HaveOre and right before the sale, so that just one ore and its price lie between
  // the two counts: 4 ores and 100 gold at a price of 5 become 3 and 105.
  const int32_t ores = Count(session, "Ore"), money = Money(session);
  session.Obtain("sale", &PKS_ZC_ITEM_SELL_RESULT::result, [&] { ReqZoneItemSell(session.Client, ore()->Handle, 1); });
  session.Expect("Ores", ores - 1, Count(session, "Ore"));
  session.Expect("Gold", money + price, Money(session));
}

}  // namespace Terminal
