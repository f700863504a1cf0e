// The family's heroes as the lobby lists them, one of whom is chosen, and the places that are free.
#pragma once

#include "base/DateTime.h"
#include "frontend/kit/ViewModelBase.h"

namespace WebGameService::Contracts::Models::Persistency {
struct SimplePcLoadInfo;
}

namespace ViewModel {

struct BarrackCharacterSlotViewModel final : ViewModelBase {
  using Hero = WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo;

  int32_t SlotIndex = -1;                  // none: nobody has this place yet,
  bool AbleToExtendCharacterSlot = false;  // and it is to be bought first
  int32_t Level = 0, JobId = 0;
  Str CharacterName, ZoneName;
  DateTime DeleteEndTime;
  Func<void()> Select;

  PROP(bool, IsSelected, Always)
  PROP(bool, IsDeleted, Always)  // he will be, unless the player changes his mind
  PROP(bool, IsRepresent, Always)
  PROP(Str, DeletDelayMessage, IfChanged)

  BarrackCharacterSlotViewModel() = default;
  explicit BarrackCharacterSlotViewModel(const Hero& hero);
  void Update(const Hero& hero);
  void UpdateDeleteMessage();

  // Nothing happens in a free place.
  void OpenInfo();
  void DeleteLater();
  void DeleteNow();
  void Keep();

 private:
  Ref<Hero> Find() const;
  template <class Send, class Then>
  void Send(Send send, Then then);
  bool isAsking_ = false;
};

struct BarrackCharacterListViewModel final : ViewModelBase {
  using Slot = BarrackCharacterSlotViewModel;

  PROP(Seq<Ref<Slot>>, CharacterList, Always)
  PROP(Ref<Slot>, SelectedCharacterSlot, Always)

  // As the family is now. The hero who played last is chosen.
  void Refresh();
  void Select(int32_t slot);
  void OnChanged(const Slot::Hero& hero);
  void OnRemoved();

 private:
  Ref<Slot> Find(int32_t slot) const;
};

}  // namespace ViewModel
