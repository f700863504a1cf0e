#include "tests/support/Owner.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "services/WebGameService/AllRecords.h"
#include "zone/Combat/FocJobInventory.h"

using namespace ZoneServerLib;

namespace Tests {

static const char kAccount[] = "me";

static std::string Describe(std::vector<std::string> items, int32_t money) {
  std::ranges::sort(items);
  std::string text;
  for (const std::string& item : items) text += item + ' ';
  return text + std::to_string(money) + '$';
}

static std::string Describe(std::string_view className, int32_t count, int32_t slot) {
  std::string text(className);
  if (count != 1) text += ':' + std::to_string(count);
  if (slot >= 0) text += '@' + std::to_string(slot);
  return text;
}

Owner::Owner()
    : Items(*Player.Items()),
      Rewards(*Player.LocalRewards()),
      Cash(*Player.FamilyCash()),
      Buffs(*Player.FamilyBuffInventory()),
      Family(*Player.FamilyProps()) {
  // Without a job it can wear nothing.
  WebGameService::Contracts::Models::Persistency::DbJobObject job;
  job.ClassId = 1;
  Player.JobInventory()->Load({job}, 1);
  Service.With(kAccount, [](LocalServices::Account& account) {
    account.Family.Uid = 1;
    account.Characters.Add({}).Guid = 2;
  });
  Persistency.SetWebClient("local-me", Service.Url(), Service.Url(), "world");
  Client.Zone->PersistencyClient(&Persistency);
}

ItemPtr Owner::Give(std::string_view className, int32_t count) {
  const ItemPtr item = ItemFactory::CreateInstance(Engine, className);
  if (count != 1) item->StackCount(count);
  Items.AddItem(item, {});
  Settle();
  return item;
}

void Owner::Settle() {
  const auto isWaiting = [&] {
    for (const auto& [handle, item] : Items.GetItems())
      if (item->IsAwaitWebResponse() || item->HasChangedCount()) return true;
    return !Persistency.IsIdle() || Cash.GetAddGameMoney() != 0;
  };
  // Merges begin up to a second after a change.
  for (double quiet = 0; quiet < 1.5; quiet = isWaiting() ? 0 : quiet + 0.1) {
    Persistency.Update();
    if (!Persistency.IsIdle()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    } else {
      Frame(0.1);
    }
  }
}

std::string Owner::Held() {
  std::vector<std::string> items;
  for (const auto& [handle, item] : Items.GetItems()) {
    int32_t place = -1;
    for (const auto& [slot, worn] : Items.GetEquippedSlots())
      if (worn == item) place = slot;
    items.push_back(Describe(item->ClassName(), item->StackCount(), place));
  }
  return Describe(items, Player.GameMoney());
}

std::string Owner::Stored() {
  // Texts must not be shared with the service's thread.
  std::vector<std::array<int32_t, 3>> stored;
  const int32_t money = Service.With(kAccount, [&](LocalServices::Account& account) {
    for (const auto& item : account.Player().Items) stored.push_back({item.ClassId, item.StackCount(), item.IsEquipped ? item.Slot : -1});
    return account.Family.CurrentGameMoney;
  });
  std::vector<std::string> items;
  for (const auto& [classId, count, slot] : stored)
    items.push_back(Describe(IES::IESTableManager::GetClass("Item", classId)->ClassName(), count, slot));
  return Describe(items, money);
}

}  // namespace Tests
