// What no honest client asks: requests of every kind with random values, and honest ones with one value changed, against
// a running zone.
#include <gtest/gtest.h>

#include <limits>
#include <map>
#include <random>

#include "base/Reflect.h"
#include "client/Account/ItemInventory.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Session.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Holdings.h"
#include "tests/support/LogLines.h"
#include "wire/Packet/PacketClass.h"
#include "wire/Packet/PacketList.h"
#include "zone/Contracts/ILocalServer.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Requests/IncomingPacketValidator.h"

namespace {

using Packet::PKS_BASE;

class Forger {
 public:
  std::vector<int32_t> Known{1};  // handles and ids that mean something to the zone

  explicit Forger(uint32_t seed) : random_(seed) {}

  Ref<PKS_BASE> Make(const Packet::PacketClass& type) {
    const Ref<PKS_BASE> request = type.Make();
    Fill(*type.Fields, dynamic_cast<void*>(request.get()));
    return request;
  }
  // With one of its values changed.
  Ref<PKS_BASE> Alter(PKS_BASE& honest) {
    const Ref<PKS_BASE> request = honest.Clone();
    const auto& fields = Packet::PacketList::Find(typeid(honest))->Fields->Record().Fields;
    if (!fields.empty()) {
      const Field& field = fields[Below(fields.size())];
      Fill(*field.Of, static_cast<char*>(dynamic_cast<void*>(request.get())) + field.Offset);
    }
    return request;
  }
  size_t Below(size_t end) { return std::uniform_int_distribution<size_t>(0, end - 1)(random_); }

 private:
  template <class T, size_t N>
  const T& Any(const T (&values)[N]) {
    return values[Below(N)];
  }

  int64_t Number(const Type& type) {
    if (type.Enum && Below(10) > 0) {
      const auto& members = type.Enum().Members();
      return members[Below(members.size())].Value;
    }
    if (Below(3) > 0) return Known[Below(Known.size())];
    return Any<int64_t>({0, 1, -1, 2, 3, 5, 100, 1001, std::numeric_limits<int32_t>::max(), std::numeric_limits<int32_t>::min(),
                         std::numeric_limits<int64_t>::max(), std::numeric_limits<int64_t>::min()});
  }
  double Real() {
    if (Below(2) > 0) return static_cast<double>(Below(60)) - 30;
    return Any<double>({0, -0., 0.5, 1e-30, 1e30, std::numeric_limits<double>::infinity(), std::numeric_limits<double>::quiet_NaN()});
  }

  void Fill(const Type& type, void* value) {
    switch (type.Kind) {
      case Kind::Float:
        *static_cast<float*>(value) = static_cast<float>(Real());
        break;
      case Kind::Double:
        *static_cast<double*>(value) = Real();
        break;
      case Kind::Str:
        *static_cast<Str*>(value) = Any<Str>({{}, "", "Hero", "Potion", "2", "-1", "{0}{9}", "../x", "\xff", std::string(5000, 'x')});
        break;
      case Kind::String:
        *static_cast<std::string*>(value) = Any<std::string>({"", "Hero", std::string(5000, 'x')});
        break;
      case Kind::DateTime:
        *static_cast<DateTime*>(value) = Any<DateTime>({DateTime(), DateTime::UtcNow(), DateTime::MaxValue});
        break;
      case Kind::Bytes:
      case Kind::List:
      case Kind::Nullable: {
        const size_t size = type.Kind == Kind::Nullable ? Below(2) : Any<size_t>({0, 1, 2, 30});
        auto* items = static_cast<char*>(type.Resize(value, size));
        for (size_t i = 0; i < size; ++i) Fill(*type.Item, items + i * type.ItemSize);
        break;
      }
      case Kind::Map:
        type.Resize(value, 0);
        for (size_t i = Any<size_t>({0, 1, 2, 30}); i > 0; --i)
          Fill(*type.Item, type.Put(value, [this](const Type& key, void* place) { Fill(key, place); }));
        break;
      case Kind::Record:
        for (const Field& field : type.Record().Fields) Fill(*field.Of, static_cast<char*>(value) + field.Offset);
        break;
      case Kind::Computed:
      case Kind::Reserved:
        break;
      case Kind::Bool:
        *static_cast<bool*>(value) = Below(2) > 0;
        break;
      default:
        for (bool fits = false; !fits;) {
          const int64_t number = Number(type);
          fits = SetInteger(type.Kind, value, {static_cast<uint64_t>(number), number < 0});
        }
    }
  }

  std::mt19937 random_;
};

struct HostileRequestsTest : testing::Test {
  LogLines log;
  Tests::Play play;
  Forger forger{1};
  std::map<const Packet::PacketClass*, std::vector<Ref<PKS_BASE>>> honest;

  // The zone's farewell doesn't say why it wouldn't let him in again, the log does.
  void TearDown() override {
    if (HasFailure()) ADD_FAILURE() << log.TakeErrors();
  }

  // Whatever the client asks from now on, until it leaves the field.
  void Listen() {
    play->Client.Receiver([this, send = play->Client.Receiver()](const Ref<PKS_BASE>& request) {
      honest[Packet::PacketList::Find(typeid(*request))].push_back(request);
      send(request);
    });
  }
  void Enter() {
    log.Take();
    play.Enter();
    forger.Known.clear();
    for (const auto& table : IES::IESTableManager::Tables())
      for (const auto& row : table->Rows()) forger.Known.push_back(row->ClassId());
    const size_t ids = forger.Known.size();
    while (forger.Known.size() < 2 * ids) {
      for (const auto& [handle, fo] : play->Client.GetFieldObjectList()) forger.Known.push_back(handle);
      for (const auto& item : *play->Client.ItemInventory) forger.Known.push_back(item->Handle);
    }
  }
  bool IsServed() {
    const auto client = Tests::ZoneClient(play);
    return play->Client.Player && client && !client->ProgressedEnd();
  }
  // Requests that IncomingPacketValidator refuses cost the player the connection, and are of no use here.
  bool Send(const Ref<PKS_BASE>& request) {
    const auto validator = play->Client.LocalServer()->GetEngine()->ProbeForModule<ZoneServerLib::Modules::IncomingPacketValidator>();
    if (!validator->IsValidatePacket(*request)) return false;
    play->Client.Receiver()(request);
    try {
      play->Run(0.05);
    } catch (const Terminal::Failure&) {
    }
    if (!IsServed()) {
      play->Restart();
      Enter();
    }
    return true;
  }
  void Attack(std::string_view spared = {}) {
    for (int32_t round = 0; round < 10; ++round) {
      for (const auto* type : Packet::PacketList::PacketTypes()) {
        if (!type->Name.starts_with("PKS_CZ_") || type->Name == spared) continue;
        SCOPED_TRACE(type->Name);
        for (int32_t tries = 0; tries < 100 && !Send(forger.Make(*type)); ++tries) continue;
        const auto& known = honest[type];
        if (!known.empty()) Send(forger.Alter(*known[forger.Below(known.size())]));
      }
    }
  }
};

TEST_F(HostileRequestsTest, DontHarmTheZone) {
  play.Enter();
  for (const auto& step : Terminal::Evening()) {
    Listen();
    step.Play(*play);
  }
  play->Restart();
  Enter();
  Attack();

  play->Restart();
  play.Service->With("me", [](LocalServices::Account& account) { account.Player().ZoneId = 1001; });  // where there are monsters to fight
  play.Enter();
  Tests::SaveAll(play);
  const std::string seen = Tests::HoldingsInClient(play);
  EXPECT_EQ(Terminal::CompareHoldings(seen, Tests::HoldingsInZone(play)), "");
  EXPECT_EQ(Terminal::CompareHoldings(seen, Tests::HoldingsInService(play)), "");
  EXPECT_EQ(seen.find('-'), std::string::npos) << seen;
  EXPECT_NO_THROW(Terminal::WinFight(*play)) << "life goes on";
}

// A player who has nothing, and nobody to fight, can't win anything by asking for it.
TEST_F(HostileRequestsTest, GainNothing) {
  Tests::Play::Populate(0, false);
  play.Enter();
  // Each day brings a player something, so none may begin below.
  const double restOfDay = (DateTime::Now().Date().AddDays(1) - DateTime::Now()).TotalSeconds();
  if (restOfDay < 600) play->Run(restOfDay);
  play->Restart();
  play.Service->With("me", [](LocalServices::Account& account) {
    auto& family = account.Family;
    account.Mails.Clear();
    account.Player().Items.Clear();
    family.FamilyStorage.Clear();
    family.FamilyItems.Clear();
    family.FamilyFellows.Clear();
    family.FamilyVidarus.Clear();
    family.FamilyCompanions.Clear();
    family.CurrentGameMoney = 0;
    family.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New();
    // A player who comes by gets something each day: it was taken.
    for (const int32_t event : {1, 2}) account.Progress.Events.Add({event, 1, DateTime::Now()});
    // And so do those who discover something, or find what was left behind.
    family.WikiList.Add({ServiceCommon::EPlayWikiCategory::DistrictObjWiki, {{1, -1}}});
    for (const auto goal : IES::IESTableManager::GetTable("FieldAchievement")->Rows())
      family.FieldAchievements.Add({goal->ClassId(), true});
  });
  Enter();
  Attack("PKS_CZ_FIELDOBJECT_TRIGGER");  // who touches a plant does get what grows on it
  play.Service->With("me", [](LocalServices::Account& account) {
    const auto& family = account.Family;
    const auto& hero = account.Player();
    EXPECT_EQ(family.CurrentGameMoney + family.CurrentCash->TP + family.CurrentCash->BonusTP, 0);
    EXPECT_EQ(hero.Exp + hero.JobExp, 0);
    std::string gained;
    for (const auto* items : {&hero.Items, &family.FamilyStorage})
      for (const auto& item : *items) gained += Format("{0} ", item.ClassId);
    EXPECT_EQ(gained, "");
    EXPECT_EQ(family.FamilyItems.size(), 0u);
    EXPECT_EQ(family.FamilyFellows.size() + family.FamilyVidarus.size() + family.FamilyCompanions.size(), 0u);
  });
}

}  // namespace
