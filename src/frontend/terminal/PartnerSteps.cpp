// Partners, companions and others who go with the hero.
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FellowInventory.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "client/World/Follower.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Session.h"
#include "frontend/terminal/Story.h"

namespace Terminal {

// False if there is nothing to eat.
static bool Feed(Session& session, const ClientLib::Family::FellowItem& fellow) {
  const auto& items = *session.Client.FamilyData->FamilyItems;
  // The rows are tried in the table's order, and the first food of which the family has at least
  // one is eaten: one meal a call.
  for (const auto row : IES::IESTableManager::GetByCategory("FamilyItem", "Fellow_Stamina")) {
    if (items.GetCount(row->ClassId()) == 0) continue;
    // The request is the condition itself: it is made again every frame until the client accepts
    // it.
    session.WaitUntil("meal", [&] { return ReqFellowStaminaRecoveryByItem(session.Client, fellow.ClassId(), row->ClassId()); });
    // The stamina before the meal is copied when the lambda is made, then compared with the
    // fellow's present value on every look.
    session.WaitUntil("new strength", [&, before = fellow.Stamina()] { return fellow.Stamina() > before; });
    session.Tell(Format("{0} has eaten a {1} and is fit again.", IES::GetName(*fellow.BaseClass), IES::GetName(*row)));
    return true;
  }
  return false;
}

// Can be called when the fellow is already out: then nothing is asked for or eaten, and it is
// merely described.
void SummonFellow(Session& session) {
  auto& client = session.Client;
  const auto& fellows = *client.FamilyData->Fellows;
  if (fellows.All().empty()) throw Failure("The family has no fellow.");
  const auto fellow = fellows.All().begin()->second;
  // Looks the handle up anew at every call, since it changes with the summons. A pointer kept from
  // before would miss the fellow's arrival.
  const auto character = [&] { return client.GetFieldObject(fellows.EquipFellowHandle()); };
  if (!character()) {
    // The way to the hero costs some, and there should be as much left as an evening takes.
    constexpr int32_t kEvening = 10;
    // Stamina has to be above cost and reserve together: with a cost of 20, a fellow at 30 still
    // eats and one at 31 may come. A meal may not be enough, so this goes on until it is or the
    // food runs out.
    while (fellow->Stamina() <= fellow->BaseClass->GetIntOrDefault("OnPartnerConsumeStamina") + kEvening)
      if (!Feed(session, *fellow)) return session.Tell("The fellow is exhausted and stays at home: there is nothing left to eat.");
    session.WaitUntil("summons", [&] { return ReqFellowSummon(client, fellow->ClassId()); });
    // That the request was accepted doesn't mean the fellow has arrived. The lines below use its
    // field object, which must exist by then.
    session.WaitUntil("fellow", [&] { return static_cast<bool>(character()); });
  }
  session.Tell(Format("{0} stands by {1}, with {2} of {3} HP.", Describe(*character()), client.Player->Name, character()->HP(),
                      character()->MaxHP()));
}

bool DismissFellow(Session& session) {
  auto& client = session.Client;
  const auto& fellows = *client.FamilyData->Fellows;
  // An id of 0 means that no fellow is out. The caller learns from the result whether there was
  // one to dismiss.
  if (fellows.EquipFellowId() == 0) return false;
  session.WaitUntil("dismissal", [&] { return ReqFellowUnSummon(client); });
  session.WaitUntil("end of the fellow's service", [&] { return fellows.EquipFellowId() == 0; });
  return true;
}

void SummonCompanion(Session& session) {
  auto& client = session.Client;
  if (client.FamilyData->FamilyCompanions.empty()) throw Failure("The family has no companion.");
  const auto companion = client.FamilyData->FamilyCompanions.front();
  // A companion that is already out isn't asked for again. The result of the request isn't looked
  // at: the wait below shows whether the companion has come.
  if (companion->EStatus() != ClientLib::CompanionInstance::ECompanionStatus::Spawn) ReqCompanionSpawn(client, companion->Handle);
  session.WaitUntil("companion", [&] { return client.GetFollower(companion->Handle) != nullptr; });
  session.Tell(Format("{0} follows {1}.", companion->Name(), client.Player->Name));
}

}  // namespace Terminal
