// Fights and the way home, and the list of all steps.
#include "frontend/terminal/Evening.h"

#include <utility>

#include "base/Format.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/SkillManager.h"
#include "client/Session/Client.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "client/World/Statues.h"
#include "data/IES/IESTableManager.h"
#include "frontend/terminal/Holdings.h"
#include "frontend/terminal/Session.h"
#include "services/WebGameService/Partners.h"

namespace Terminal {

std::span<const Step> Evening() {
  // clang-format off
  static constexpr Step steps[] = {
      {"The way to the meadow", ReturnToMeadow},
      {"The main quest", FollowMainQuest},
      {"An ability", LearnAbility},
      {"Another job", ChangeJob},
      {"A sword", EquipSword},
      {"A card", SocketCard},
      {"Ore", WinOre},
      {"A potion", BrewPotion},
      {"A drink", DrinkPotion},
      {"A better sword", ReinforceSword},
      {"A sale", SellItem},
      {"A fight", WinFight},
      {"A fellow", SummonFellow},
      {"A companion", SummonCompanion},
      {"Auto-combat", FightWithAutoCombat},
      {"Death and resurrection", DieAndResurrect},
      {"A dungeon", ClearDungeon},
      {"An achievement", CollectAchievement},
      {"The mailbox", TakeMails},
      {"A chat", Chat},
      {"Home, and back", LeaveAndComeBack},
  };
  // clang-format on
  return steps;
}

// Not every fight ends well. `fight` answers whether it was won.
static void Win(Session& session, Func<bool(int32_t monster)> fight) {
  bool isWon = false;
  for (int32_t tries = 3; !isWon && tries > 0; --tries) {
    if (!session.Client.Player->IsAlive()) session.Resurrect();
    isWon = fight(session.FindMonster());
    session.Tell(isWon ? "The fight is won." : "The fight is lost.");
  }
  if (!isWon) throw Failure("No fight was won.");
}

void Step::Play(Session& session) const {
  if (!session.Client.Player->IsAlive()) session.Resurrect();
  Act(session);
}

// Within reach of a plain attack.
static void GoTo(Session& session, int32_t monster) {
  session.WalkTo(monster, *session.Client.SkillManager->FindSkillByInputButton(GameCommon::ButtonType::Attack));
}

void ReturnToMeadow(Session& session) {
  static constexpr char kMeadow[] = "test_field";
  auto& client = session.Client;
  const int32_t meadow = IES::IESTableManager::GetClass("Zone", kMeadow)->ClassId();
  if (client.ZoneId() == meadow) return session.Tell("The hero is there already.");
  const auto statue = FindFoundStatue(client, kMeadow);
  if (!statue) throw Failure("The hero doesn't know the meadow's statue.");
  double asked = 0;
  const auto isThere = [&] {
    if (!session.IsPlayerReady()) return false;
    if (client.ZoneId() == meadow) return true;
    // In the midst of a blow the zone sends nobody away: he asks again.
    if (const double now = client.Clock->Now(); now > asked + 5) ReqStatueWarp(client, false, statue->ClassId()), asked = now;
    return false;
  };
  session.WaitUntil("meadow", isThere, 60);
  session.Tell("A statue has brought the hero there.");
}

void WinFight(Session& session) {
  Win(session, [&](int32_t monster) { return session.Fight(monster); });
}

void FightWithAutoCombat(Session& session) {
  auto& client = session.Client;
  Win(session, [&](int32_t monster) {
    GoTo(session, monster);
    client.AutoPlay->Fight();
    const auto isOver = [&] {
      const auto target = client.GetFieldObject(monster);
      return !client.Player->IsAlive() || !target || !target->IsAlive();
    };
    session.WaitUntil("end of the fight", isOver, 120);
    client.AutoPlay->Stop();
    // Nobody else lets go of the bow that it has just drawn.
    if (const auto& skill = client.Player->CurrentAttackInstance; skill && client.Player->CasterState() == GameCommon::CasterState::Charge)
      ReqZoneCharacterCancelSkill(client, skill->Handle);
    return client.Player->IsAlive();
  });
  if (client.AutoPlay->IsOn()) throw Failure("Automatic play goes on.");
}

void DieAndResurrect(Session& session) {
  auto& client = session.Client;
  constexpr int32_t kInvincible = 4;                                                                        // here, where one begins
  const bool hasFellow = DismissFellow(session);                                                            // it would fight for the hero
  const int32_t thirst = std::exchange(client.PlayerAutoCombatSetting->HpPotionUsageCondition_HpRatio, 0);  // and potions would save him
  int32_t wolf = 0;
  const double end = client.Clock->Now() + 300;
  // Others are peaceful, and a wolf may lose interest and go.
  while (client.Player->IsAlive() && client.Player->Level() < kInvincible) {
    if (client.Clock->Now() > end) throw Failure("The hero lives on and on.");
    if (!client.GetFieldObject(wolf)) wolf = session.FindMonster("Wolf");
    GoTo(session, wolf);
    session.Run(1);
  }
  client.PlayerAutoCombatSetting->HpPotionUsageCondition_HpRatio = thirst;
  if (client.Player->IsAlive()) {
    session.Tell(Format("No wolf can defeat a hero of level {0}.", client.Player->Level()));
  } else {
    session.Resurrect();
    session.Expect("HP after the resurrection", client.Player->MaxHP(), client.Player->HP());
  }
  if (hasFellow) SummonFellow(session);
}

// "level 2, 1374 gold, Short sword, 3 Potion".
static std::string Belongings(const ClientLib::Client& client) {
  std::string text = Format("level {0}, {1} gold", client.Player->Level(), client.FamilyData->GameMoney).c_str();
  for (const auto& item : *client.ItemInventory)
    text += Format(item->StackCount() > 1 ? ", {1} {0}" : ", {0}", item->Name(), item->StackCount());
  return text;
}

// But for the strength of fellows who rest at home: it grows meanwhile.
static std::string WhatIsKept(const ClientLib::Client& client) {
  FamilyLoadInfo family = HoldingsOf(client);
  for (auto& fellow : family.FamilyFellows.Edit())
    if (fellow.ClassId != client.FamilyData->Fellows->EquipFellowId()) fellow.Stamina = 0;
  return ListHoldings(family);
}

void LeaveAndComeBack(Session& session) {
  const Str name = session.Client.Player->Name;
  std::string before;
  session.LeaveField([&] { before = WhatIsKept(session.Client); });
  session.Logout();
  session.LoginAgain();
  session.EnterField(name);
  const std::string changes = CompareHoldings(before, WhatIsKept(session.Client));
  if (!changes.empty()) throw Failure(Format("Not all is as it was left:\n{0}", changes));
  session.Tell(Format("All is as it was left: {0}.", Belongings(session.Client)));
}

}  // namespace Terminal
