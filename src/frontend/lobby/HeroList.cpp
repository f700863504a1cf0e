#include "frontend/lobby/HeroList.h"

#include <algorithm>

#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Web/BarrackRequests.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Levels.h"
#include "frontend/rules/Names.h"
#include "rules/PureFormula/Pure.h"

using namespace ClientLib;

namespace ViewModel {

using Contracts::BarrackCharCancelDelete, Contracts::BarrackCharDelayDelete, Contracts::BarrackCharImmediatelyDelete;

BarrackCharacterSlotViewModel::BarrackCharacterSlotViewModel(const Hero& hero)
    : SlotIndex(hero.Slot), JobId(hero.JobId), CharacterName(hero.Name) {
  if (const auto row = FindRow("PC", hero.ClassId)) Level = GetLevel(*row, hero.Exp);
  if (const auto row = FindRow("Zone", hero.ZoneId)) ZoneName = TextIn("Zone", row->ClassName(), "Name");
  Update(hero);
}

void BarrackCharacterSlotViewModel::Update(const Hero& hero) {
  DeleteEndTime = hero.DeleteTime;
  IsDeleted(hero.Deleted);
  IsRepresent(hero.IsRepresent);
  UpdateDeleteMessage();
}

void BarrackCharacterSlotViewModel::UpdateDeleteMessage() {
  if (!IsDeleted()) return DeletDelayMessage("");
  const auto seconds = std::max(0, static_cast<int32_t>((DeleteEndTime - DateTime::Now()).TotalSeconds()));
  DeletDelayMessage(seconds < 60 ? Text(664, seconds) : Text(663, seconds / 60, seconds % 60));
}

Ref<BarrackCharacterSlotViewModel::Hero> BarrackCharacterSlotViewModel::Find() const {
  return client().FamilyData->Chars->GetOrDefault(SlotIndex);
}

void BarrackCharacterSlotViewModel::OpenInfo() {
  if (const auto hero = Find()) CharInfoPopup(*hero);
}

// Deletion. The family's heroes show by themselves what the service has done.

template <class Request, class Then>
void BarrackCharacterSlotViewModel::Send(Request request, Then then) {
  const auto hero = Find();
  if (!hero) return;
  Once(
      isAsking_, [request, guid = hero->Guid] { return request(client(), guid); }, then);
}

void BarrackCharacterSlotViewModel::DeleteLater() {
  const auto hero = Find();
  if (!hero) return;
  if (!hero->EquippedItemInventory.empty()) return Confirm(Text(1824));
  if (IsDeleted()) return;
  const auto yes = [this] {
    if (IsRepresent()) return Toast(Text(814));
    Send(WebReqDelayDeleteCharacterSlot, [](const BarrackCharDelayDelete::Response& answer) {
      using enum BarrackCharDelayDelete::Response::ErrorCode;
      if (answer.Error == IN_RANKINGDUNGEON_CHARACTER) return Toast(Text(1487, Text(1488)));
      Toast(TextOf(answer.Error, {{OK, 0}, {IN_TASK, 674}, {REPRESENT_CHAR, 814}}));
    });
  };
  Ask(Question{.Message = Format("[00ff00][ {0}{1}", CharacterName, Text(671)), .Buttons = {{Text(269)}, {Text(97), yes}}});
}

void BarrackCharacterSlotViewModel::DeleteNow() {
  const auto hero = Find();
  if (!hero) return;
  const int32_t cost = PureFormula::Pure::CalcImmediatelyDeleteCashByExp(IES::IESTableManager::GetTable("Exp"), hero->Exp, "CharExp");
  const auto yes = [this] {
    if (IsRepresent()) return Toast(Text(814));
    Send(WebReqImmediatelyDeleteCharacterSlot, [](const BarrackCharImmediatelyDelete::Response& answer) {
      using enum BarrackCharImmediatelyDelete::Response::ErrorCode;
      Toast(TextOf(answer.Error, {{OK, 0}, {CASH_SHORTAGE, 26}, {IN_TASK, 677}, {REPRESENT_CHAR, 814}}));
    });
  };
  Ask(Question{.Message = Format("[00ff00][ {0}][-] {1}\n{2}\n{3} {4}", hero->Name, Text(1289), Text(1290), cost, Text(1291)),
               .Buttons = {{Text(269)}, {Text(97), yes}}});
}

void BarrackCharacterSlotViewModel::Keep() {
  if (!IsDeleted()) return;
  Send(WebReqDeleteCancelCharacterSlot, [](const BarrackCharCancelDelete::Response& answer) {
    Toast(TextOf(answer.Error, {{BarrackCharCancelDelete::Response::ErrorCode::OK, 0}}));
  });
}

// The list.

void BarrackCharacterListViewModel::Refresh() {
  const auto& family = *client().FamilyData;
  Seq<Ref<Slot>> list{empty};
  for (const auto& [number, hero] : family.Chars->All())
    list.Add(Ref<Slot>::New(*hero))->Select = IfAlive([this, number = number] { Select(number); });
  const auto limits = IES::IESTableManager::GetTable("MaxCharSlot");
  const auto own = static_cast<size_t>(family.MaxCharSlot), most = limits ? limits->Rows().size() : 0;
  while (list.size() < own) list.Add(Ref<Slot>::New());
  if (list.size() == own && most > own) list.Add(Ref<Slot>::New())->AbleToExtendCharacterSlot = true;
  SelectedCharacterSlot(nullptr);
  CharacterList(list);
  Select(LastPlayCharcaterSlot());
}

Ref<BarrackCharacterSlotViewModel> BarrackCharacterListViewModel::Find(int32_t slot) const {
  for (const auto& each : CharacterList())
    if (slot >= 0 && each->SlotIndex == slot) return each;
  return nullptr;
}

void BarrackCharacterListViewModel::Select(int32_t slot) {
  const auto before = SelectedCharacterSlot(), chosen = Find(slot);
  if (!chosen || before == chosen) return;
  if (before) before->IsSelected(false);
  chosen->IsSelected(true);
  SelectedCharacterSlot(chosen);
}

void BarrackCharacterListViewModel::OnChanged(const Slot::Hero& hero) {
  const auto slot = Find(hero.Slot);
  if (!slot) return;
  slot->Update(hero);
  SelectedCharacterSlot(SelectedCharacterSlot());  // what can be done with him may have changed
}

void BarrackCharacterListViewModel::OnRemoved() {
  Refresh();
  const auto& heroes = client().FamilyData->Chars->All();
  if (!heroes.empty()) Select(heroes.begin()->first);
}

}  // namespace ViewModel
