/*
 * Drives the game client from login to logout without a player at the controls, with the zone
 * running in the same process and the accounts kept by a web service. A step sends a request, then
 * runs frames until the client's own state shows the outcome, and throws Failure if that takes too
 * long. The steps that wait do so through WaitUntil and FrameInZone, so a connection ended by the
 * zone surfaces from whichever step is running. Time is either real or a clock moved by hand,
 * which stands still for timeouts while services are awaited. Login comes first, then EnterField,
 * and the walking and fighting steps need the player that EnterField waits for.
 */
#include "frontend/terminal/Session.h"

#include <algorithm>
#include <chrono>
#include <set>
#include <thread>

#include "base/Format.h"
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Control/Destination.h"
#include "client/Control/Movement.h"
#include "client/Control/SkillManager.h"
#include "client/Session/Globals.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/WorldClock.h"
#include "client/Session/ZoneConnections.h"
#include "client/Session/ZoneRequests.h"
#include "client/Web/FamilyRequests.h"
#include "client/Web/WaitQueue.h"
#include "client/Web/WebCall.h"
#include "client/Web/WebRequests.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Device/Device.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/shell/LocalServer_Zelkor.h"
#include "frontend/shell/PlayerPrefsStorage.h"
#include "frontend/terminal/Story.h"
#include "services/WebGameService/AllRecords.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/World.h"
#include "zone/Contracts/IConnectionInstance.h"

namespace Terminal {

using namespace ClientLib;
using namespace WebGameService::Contracts;
using IES::IESTableManager::GetByCategory;
using IES::IESTableManager::GetClass;
using Packet::Message::PKS_CZ_LEAVE_WORLD;
using Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE;
using Packet::Message::PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL;
using Packet::Message::PKS_ZC_SERVER_EXIT;
using Util::Vec2;

namespace {

// With the clock moved by hand this is the step of a frame; in real time it is the least a frame
// counts for.
constexpr double kFrame = 1. / 60;
constexpr char kWorld[] = "W1";

// The zone in this process, with an ear on what it is asked.
struct HeardZone final : LocalServer::Kv7::LocalServer_Zelkor {
  using Connection = ZoneServerLib::Contracts::IClientConnection;
  using Listener = Func<void(const Packet::PKS_BASE&)>;

  // Wraps the zone's connection and passes everything on unchanged; requests are shown to the
  // listener on their way.
  struct HeardConnection final : Connection {
    const std::shared_ptr<Connection> Heard;
    const Listener OnRequest;

    HeardConnection(std::shared_ptr<Connection> heard, Listener listener) : Heard(std::move(heard)), OnRequest(std::move(listener)) {}
    void ClientSendPacket(const Ref<Packet::PKS_BASE>& msg) override {
      // The listener hears a request before the zone does, so it sees it ahead of whatever the
      // zone does in answer.
      OnRequest(*msg);
      Heard->ClientSendPacket(msg);
    }
    void ClientDispatchHandler(const Func<void(const SocketLib::SocketData&)>& handler) override { Heard->ClientDispatchHandler(handler); }
    void ClientDisconnect() override { Heard->ClientDisconnect(); }
  };

  const Listener OnRequest;

  HeardZone(ClientLib::Client& client, Listener listener) : LocalServer_Zelkor(client), OnRequest(std::move(listener)) {}
  std::shared_ptr<Connection> CreateConnection() override {
    auto connection = LocalServer_Zelkor::CreateConnection();
    // Without a listener the plain connection is handed out, so HeardConnection can call its
    // listener without a check.
    return OnRequest ? std::make_shared<HeardConnection>(std::move(connection), OnRequest) : connection;
  }
};

Str PlaceOf(const ClientLib::Client& client) {
  const auto zone = GetClass("Zone", client.ZoneId());
  return zone ? IES::GetName(*zone) : Str("nowhere");
}

}  // namespace

Session::Session(Options options) : Client(Globals::Client()), options_(std::move(options)) {
  // Whether this clock exists is what tells the two modes apart from here on: Frame and Run look
  // at it rather than at the options.
  if (!options_.RealTime) clock_.emplace();
  Globals::Stowlet().SetStorage(Ref<PlayerPrefsStorage>::New());
  if (!options_.DataRoot.IsNull()) {
    Globals::SetDataRootPath(options_.DataRoot);
    Globals::InitIES();
  }
  Globals::InitClient();
  Globals::InitZoneLinkGraph();
  zone_ = std::make_unique<HeardZone>(Client, options_.OnRequest);
  // The client gets a bare pointer while the session owns the zone. The destructor takes the
  // pointer back before the zone goes.
  Client.LocalServer(zone_.get());
  zone_->Init();
  // The reason is only noted here, in the midst of handling packets. FrameInZone throws it once
  // the frame is over.
  farewells_ = Client.OnPacketReceived.Subscribe([this](const Packet::PacketHandler::PacketHandledEventArgs& args) {
    if (const auto* farewell = dynamic_cast<const PKS_ZC_SERVER_EXIT*>(args.Packet.get())) zonesFarewell_ = farewell->reason;
  });
}

Session::~Session() {
  // Restart runs a last frame, which still needs the zone, so it has to come before the client is
  // parted from it.
  Restart();
  ClientLib::Client::HttpRequest::FinishLogout(Client);  // the service may end with the session
  Client.LocalServer(nullptr);
}

// Frames.

bool Session::IsAwaited() const { return Client.WebRequestQueueCount() > 0 || !zone_->IsPersistencyIdle(); }

// Runs one frame of the client and then lets real time pass, as the mode demands. It doesn't look
// at the zone's farewell, so Restart can use it after the connection has ended.
void Session::Frame() {
  using namespace std::chrono;
  // In real time the gap since the last frame is held between a sixtieth and a quarter of a
  // second: 4 milliseconds count as 1/60, and a pause of two seconds counts as 0.25.
  const auto start = steady_clock::now();
  // Drawing may take longer than it should: what has passed counts, or the client falls behind its zone.
  if (!clock_) frameSeconds_ = std::clamp(duration<double>(start - std::exchange(lastFrame_, start)).count(), kFrame, 0.25);
  // The callback gets false before the update and true after it.
  if (options_.OnFrame) options_.OnFrame(false);
  Globals::Update(frameSeconds_);
  if (options_.OnFrame) options_.OnFrame(true);
  if (clock_) {
    clock_->Advance(kFrame);
    // Services answer in real time: the game shouldn't lose patience with them only because it runs so fast.
    if (IsAwaited()) std::this_thread::sleep_for(milliseconds(1));
  } else {
    // The wait is measured from the frame's start, so the work done is part of it. A frame that
    // took too long isn't followed by a sleep.
    std::this_thread::sleep_until(start + duration_cast<steady_clock::duration>(duration<double>(1.0 / engine::Device::FrameRate())));
  }
}

void Session::Run(double seconds) {
  // Faster than real time, it doesn't count how long services take.
  for (double time = 0; time < seconds; time += clock_ && IsAwaited() ? 0 : frameSeconds_) FrameInZone();
}

void Session::WaitUntil(std::string_view what, Func<bool()> isDone, double seconds) {
  // The condition is asked before the first frame, so what is already true costs no time. It is
  // asked once a frame and not again after it was true, which is why callers may put a request
  // into it. Time doesn't add up while services are awaited, in either mode.
  for (double time = 0; !isDone(); time += IsAwaited() ? 0 : frameSeconds_) {
    if (time > seconds) throw Failure(Format("There was no {0} within {1} seconds.", what, seconds));
    FrameInZone();
  }
}

void Session::FrameInZone() {
  Frame();
  // The farewell stays until Restart clears it, so later frames throw as well.
  if (!zonesFarewell_.IsNull()) throw Disconnected(Format("The zone has ended the connection: {0}", zonesFarewell_));
}

void Session::AwaitServices() {
  WaitUntil("answer of the services", [this] { return !IsAwaited(); });
}

// Ends in an exception either way. Disconnected goes before Failure, because a closed connection
// is likely what made the promise fail.
void Session::Rethrow(std::string_view what, const Promise<>& promise) {
  Str why;
  promise.Catch([&why](const std::exception& error) { why = error.what(); });
  FrameInZone();  // if the zone has ended the connection, it says so now
  throw Failure(Format("There was no {0}: {1}", what, why));
}

// Steps.

Str Session::Login(const Str& serviceUrl, const Str& account, const Str& family, const Str& character) {
  login_ = {serviceUrl, account, family, character};
  Client.InitWebClient(serviceUrl, kWorld);
  Client.WaitQueue->InitWaitQueue(serviceUrl, kWorld);
  const auto login = Await("login", WebReqAccountLogin(Client, kWorld, account, "", "en", "", ""));
  // A blocked account is told apart here, so that the reason reaches the operator before the
  // family is asked for.
  if (login.Error == AccountLoginResponse::ErrorCode::AccountBlocked)
    throw Failure(Format("The account is blocked for {0} days: {1}", login.BanDays, login.BanReasonText));
  // A false answer means that the account has no family yet, and one is founded under the given
  // name.
  if (!Await("family", WebReqFamilyLogin(Client))) {
    const auto created = Await("new family", WebReqFamilyCreate(Client, family, 0));
    if (created.Error != FamilyCreateResponse::ErrorCode::Ok) throw Failure(Format("There was no new family: {0}", created.Error));
    Tell(Format("The family {0} is founded.", Client.FamilyData->FamilyName));
  }
  const auto& characters = Client.FamilyData->Chars->All();
  // A hero is created only for a family without any: the wanted name and class don't matter to one
  // that has a character.
  if (characters.empty()) {
    const auto hero = GetClass("PC", options_.Hero);
    if (!hero) throw Failure(Format("Nobody is a {0}.", options_.Hero));
    CharacterCreate request;
    request.Name = character;
    request.PcId = hero->ClassId();
    const auto created = Await("new character", WebReqCharCreate(Client, request));
    if (!created.IsCharCreated) throw Failure(Format("There was no new character: {0}", created.Error));
    Tell(Format("{0} joins it.", character));
  }
  // The first character of the family is taken, whose name may differ from the one asked for.
  // Callers should go on with the name returned.
  const auto& info = *characters.begin()->second;
  Tell(
      Format("{0} of the family {1} is ready: level {2}, {3} experience.", info.Name, Client.FamilyData->FamilyName, info.Level, info.Exp));
  return info.Name;
}

void Session::EnterField(const Str& character) {
  // The promise covers the way in; the player appears some frames later and is waited for
  // separately, for up to 60 seconds.
  Await("way into the field", BarrackToLocal(Client, character));
  WaitUntil(
      "player in the field", [this] { return IsPlayerReady(); }, 60);
  // The first quests come a moment later.
  AwaitServices();
  Run(0.1);
  const auto& player = *Client.Player;
  Tell(Format("{0} enters {1}: {2} of {3} HP, {4} of {5} MP.", Describe(player), PlaceOf(Client), player.HP(), player.MaxHP(), player.MP(),
              player.MaxMP()));
}

bool Session::IsPlayerReady() const {
  // Properties that only the player himself gets to know come last, and none that is 0: not every class has mana.
  constexpr const char* kOwn[] = {"MaxMP", "AttackPower", "MaxInventorySlot"};
  // The zone last synchronized has to be the present one, or a player from the map before would
  // pass as ready. One of the properties is enough: a class without mana is known by its attack
  // power.
  return Client.Player && Client.LastSyncZoneIdOfPlayer == Client.ZoneId() &&
         std::ranges::any_of(kOwn, [this](const char* name) { return Client.Player->ContainsKey(name); });
}

Ptr<FieldObject> Session::Nearest(Func<bool(const FieldObject&)> fits) const {
  // Null if nobody living fits. Of two at the same distance the one met first in the list stays.
  Ptr<FieldObject> nearest;
  for (const auto& [handle, fo] : Client.GetFieldObjectList())
    if (fo->IsAlive() && fits(*fo) && (!nearest || fo->DistanceWithPlayer() < nearest->DistanceWithPlayer())) nearest = fo;
  return nearest;
}

// Walks the hero round the map until something fitting comes into sight. Null means that isOver
// has put an end to the search; a hero who dies on the way is brought back and goes on.
Ptr<FieldObject> Session::FindNearest(std::string_view what, Func<bool(const FieldObject&)> fits, Func<bool()> isOver) {
  const auto zone = GetClass("Zone", Client.ZoneId());
  // The default position is always put in, so the list isn't empty and the remainder below has a
  // divisor even on a map without anchors.
  std::vector<Vec2> places{IES::GetVec3(*zone, "DefaultPos").XZ()};
  for (const auto& row : GetByCategory(zone->ClassName(), "Anchor")) places.push_back(IES::GetVec3(*row, "AnchorPos").XZ());
  size_t place = 0;
  double onTheWay = 0;  // until it moves, or at least should
  Ptr<FieldObject> nearest;
  const auto look = [&] {
    if (isOver()) return true;
    if (!Client.Player) return false;  // on the way to another map
    nearest = Nearest(fits);
    if (nearest || !Client.Player->IsAlive()) return true;
    // The next place is tried when the hero stands still and the second allowed for setting off is
    // over. The index moves on even if GoTo refuses, so a place out of reach is skipped on the
    // next look. Three places are visited as 0, 1, 2, 0.
    if (!Client.Player->IsInMove() && Client.Clock->Now() > onTheWay && Client.Movement->GoTo({places[place++ % places.size()], 0}, false))
      onTheWay = Client.Clock->Now() + 1;
    return false;
  };
  // A look that ends has one of three causes: the search is over, something was found, or the hero
  // has died. After a resurrection the 120 seconds begin anew.
  while (!nearest) {
    WaitUntil(what, look, 120);
    if (isOver()) return nullptr;
    if (!nearest) Resurrect();  // the way was dangerous
  }
  Tell(Format("{0} stands {1:0} steps away.", Describe(*nearest), nearest->DistanceWithPlayer()));
  return nearest;
}

bool Session::IsMonster(const FieldObject& fo) {
  return fo.IdSpace() == "Npc" && fo.RelationWithPlayer() == GameCommon::Relation::Enemy &&
         fo.GetStringOrDefault("MonsterGrade") != "ScareCrow";  // which never falls
}

int32_t Session::FindMonster(std::string_view className) {
  // An empty class name fits every monster.
  return FindNearest("monster", [&](const FieldObject& fo) { return IsMonster(fo) && (className.empty() || fo.ClassName() == className); })
      ->Handle;
}

void Session::WalkTo(int32_t handle, const SkillInstance& skill) { WalkTo(handle, skill.MaxTargetRange()); }
// Returns on arrival, but also when the target is gone or the player is gone or dead. Callers have
// to look again at what they find.
void Session::WalkTo(int32_t handle, double reach) {
  std::optional<Vec2> asked;
  WaitUntil(
      "way to the monster",
      [&] {
        const auto target = Client.GetFieldObject(handle);
        if (!target || !Client.Player || !Client.Player->IsAlive()) return true;
        const Vec2 place = target->Position(), way = place - Client.Player->Position();
        // Measured to the target's edge: with a reach of 2 and a radius of 0.5 the hero stops at
        // 2.5 from its middle. He is halted only if this call has set him in motion.
        if (way.magnitude() <= reach + target->Radius()) {
          if (asked) Client.Movement->Stop();
          return true;
        }
        // The target may walk, too, and a player that can't move for a moment, as in an attack, forgets where to go.
        if (!asked || !Client.Movement->Destination() || (place - *asked).magnitude() > 1) {
          // The goal lies half the reach short of the target, so there is some room if it moves.
          // With a reach of 4 and 10 steps to go, the hero heads for a point 8 steps ahead. A
          // refused request leaves "asked" as it was, and the next look tries again.
          const Vec2 beside = place - way.Normalize() * (reach / 2);
          if (Client.Movement->GoTo(PathFinder::NavigationPoint(beside, 0), false)) asked = place;
        }
        return false;
      },
      60);
}

bool Session::UseSkill(SkillInstance& skill, int32_t targetHandle) {
  const auto target = Client.GetFieldObject(targetHandle);
  if (!target || !Client.Player) return false;
  const Ref<SkillInstance> used(&skill);  // the zone may take it away
  using Answer = PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL;
  std::optional<Answer::RESULT> result;
  // Listens before the request goes out, so the answer can't slip by. The skill's handle tells it
  // from answers to others.
  const auto listening = Client.OnPacketReceived.Subscribe([&](const Packet::PacketHandler::PacketHandledEventArgs& args) {
    if (const auto* answer = dynamic_cast<const Answer*>(args.Packet.get()); answer && answer->skillHandle == used->Handle)
      result = answer->result;
  });
  used->Position = target->Position();
  const Vec2 way = target->Position() - Client.Player->Position();
  // Standing on the very spot of the target gives no direction, so the hero strikes the way he
  // looks.
  RequestSkillUse(Client, used, way.magnitude() > 0 ? way.Normalize() : Client.Player->LookDir(), targetHandle);
  WaitUntil("answer to the attack", [&] { return result.has_value() || !Client.Player; });
  // This also covers a player who vanished before the answer: the empty result isn't equal to
  // success.
  if (result != Answer::RESULT::SUCCESS) return false;
  if (used->ActiveType == GameCommon::CasterState::Charge) {  // a button that is held, and released
    Run(1);
    ReqZoneCharacterCancelSkill(Client, used->Handle);
  }
  // The blow falls while its animation runs.
  Run(0.1);
  // The caller gets control back when the animation is over, or when the player has left the field
  // during it.
  WaitUntil("end of the attack", [&] { return !Client.Player || !Client.Player->IsInAttack(); });
  return true;
}

Ptr<SkillInstance> Session::ChooseSkill() const {
  using enum GameCommon::ButtonType;
  // Skills go before the plain attack, which is the last resort. One is passed over while it cools
  // down, costs more mana than there is, or would give a buff the hero already has. Null means
  // that nothing is ready at the moment. Needs a player.
  for (const auto button : {Skill1, Skill2, Skill3, Skill4, Skill5, Attack}) {
    const auto skill = Client.SkillManager->FindSkillByInputButton(button);
    if (!skill || skill->GetRestCooldown(Client.Clock->Now()) > 0 || !Client.Player->CheckMP(*skill)) continue;
    const Str buff = skill->GetStringOrDefault("BuffName");
    if (buff.empty() || !Client.Player->HasBuff(buff)) return skill;
  }
  return nullptr;
}

// Fights until the present target falls, and may change targets on the way: true says that the
// last one has fallen, not necessarily the one passed in. False means that the hero died or left
// the field, or that ten minutes of the game went by.
bool Session::Fight(int32_t handle) {
  Str kind;
  std::set<int32_t> attackers;
  const auto listening = Client.OnPacketReceived.Subscribe([&](const Packet::PacketHandler::PacketHandledEventArgs& args) {
    const auto* blow = dynamic_cast<const PKS_ZC_FIELDOBJECT_DAMAGE*>(args.Packet.get());
    // Filled during the frames that the steps below run. Handles of the fallen stay in, but
    // Nearest looks at the living only.
    if (blow && blow->mainTargetHandle == Client.PlayerHandle) attackers.insert(blow->attackerHandle);
  });
  constexpr double kLongest = 600;
  const double end = Client.Clock->Now() + kLongest;
  while (Client.Player && Client.Player->IsAlive() && Client.Clock->Now() < end) {
    const auto target = Client.GetFieldObject(handle);
    if (target && !target->IsAlive()) return true;
    const auto attacker = Nearest([&](const FieldObject& fo) { return IsMonster(fo) && attackers.contains(fo.Handle); });
    // Whoever strikes the hero goes before a target that doesn't. If he walks towards 4 and 7 hits
    // him, he turns to 7, and stays with it even if others join in. If the target has vanished and
    // nobody attacks, another of the same kind is sought.
    if (!target || (attacker && !attackers.contains(handle))) {
      handle = attacker ? attacker->Handle : FindMonster(kind);
      continue;
    }
    kind = target->ClassName();
    // Chosen before the walk, since the skill's range decides how near the hero has to go.
    const Ref<SkillInstance> skill = ChooseSkill();  // the zone may take it away on the walk
    if (!skill) {
      Run(0.1);
      continue;
    }
    WalkTo(handle, *skill);
    if (!Client.Player) break;
    if (skill->SkillType != GameCommon::ESkillType::NormalAttack) Tell(Format("{0} uses {1}.", Client.Player->Name, skill->Name()));
    // A refused attack is tried again after a short pause, with target and skill chosen afresh.
    if (!UseSkill(*skill, handle)) Run(0.2);
  }
  return false;
}

void Session::Resurrect() {
  static constexpr char kWhereTheMapBegins[] = "2";
  WaitUntil("offer to resurrect", [this] {
    if (!Client.Player) return false;
    if (Client.Player->IsAlive()) return true;  // was brought home from a dungeon
    // The player has to lie down first, or it would do so after its resurrection.
    return Client.Player->CurrentAction() == GameCommon::ACTIONFSMSTATE::DEAD && Client.PendingDeadDialog && Client.TaskManager->Any() &&
           ReqZoneResurrectChoice(Client, kWhereTheMapBegins, true);
  });
  Run(2 * Client.Clock->Delay());  // the death itself is shown that late
  WaitUntil("resurrection", [this] { return Client.Player->IsAlive(); });
  Tell(Format("{0} is back with {1} HP.", Describe(*Client.Player), Client.Player->HP()));
}

void Session::LeaveField(Func<void()> look) {
  ReqZoneLeaveWorld(Client, PKS_CZ_LEAVE_WORLD::REASON::BARRACK_MOVE);
  // The callback is run on every look while the player is still in the field, so the caller can
  // see his state up to the last moment.
  const auto isBack = [&] {
    if (IsPlayerReady()) look();
    // Being in the barrack isn't enough: the zone may still be storing the character, and what is
    // read after this step should include it.
    return Client.Mode() == ServerMode::BARRACK && !IsAwaited();
  };
  WaitUntil("way back to the barrack", isBack, 60);
}

void Session::Logout() {
  Globals::Exit("");
  // The logout has to be through before the local storage is saved, as the last thing.
  ClientLib::Client::HttpRequest::FinishLogout(Client);
  Globals::Stowlet().Save();
}

void Session::Restart() {
  Client.Restart();
  // A plain Frame, because FrameInZone would throw the farewell that is about to be cleared.
  Frame();  // what the zone has said before its end comes only now
  zonesFarewell_ = nullptr;
}

Session::Gains Session::Stored() {
  // Asks the service anew instead of reading the client's state, so the result shows what has
  // really been stored.
  const auto family = Await("stored character", WebCall(Client, FamilyLoadToZone{})).Info;
  if (!family || !family->Player) throw Failure("The service has no character.");
  const auto& player = *family->Player;
  Gains gains{.Level = player.Level, .Exp = player.Exp, .Money = family->CurrentGameMoney};
  // Experience is kept by job and summed here: jobs with 100 and 50 give 150.
  for (const auto& job : player.Jobs) gains.JobExp += job.JobExp();
  return gains;
}

}  // namespace Terminal
