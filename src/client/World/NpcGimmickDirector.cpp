/*
 * Works out the number that each timer at an NPC shows. The constructor keeps the gimmicks whose
 * type is "timer", a property change of the owner supplies the starting time, and
 * GetCalculatedTime derives the number from the clock on each call, so no state has to be ticked.
 */
#include "client/World/NpcGimmickDirector.h"

#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "data/IES/IESTableManager.h"

namespace ClientLib {

NpcGimmickDirector::NpcGimmickDirector(const Seq<Str>& gimmickArray, Client& client) : client_(client) {
  for (const Str& name : gimmickArray) {
    const auto row = IES::IESTableManager::GetClass("NpcGimmick", name);
    if (row && row->GetStringOrDefault("GimmickType") == "timer")
      TimerList.push_back(
          {row->GetStringOrDefault("TimerVisibleType"), row->GetStringOrDefault("TexturePath"), row->GetOrDefault("ActiveTime")});
  }
}

void NpcGimmickDirector::OwnerPropertyValueChanged(Sym propKey, const IESProperty&, const IESProperty& newProp) {
  if (propKey.view() == "CreatedTime") createdTime_ = newProp.Get();
}

double NpcGimmickDirector::GetCalculatedTime(const NpcGimmickTimer& timer) const {
  const double elapsed = client_.Clock->Now() - createdTime_;
  // With an ActiveTime of 10 this gives 11 at the start, 1 after 10 seconds and 0 after 11.
  if (timer.TimerVisibleType == "down") return elapsed < timer.ActiveTime + 2 ? timer.ActiveTime + 1 - elapsed : -1;
  // With 10 it runs from 1 to just under 11.
  if (timer.TimerVisibleType == "up") return elapsed < timer.ActiveTime ? elapsed + 1 : -1;
  return 0;
}

}  // namespace ClientLib
