// A session without a screen: the steps from the login to a fight and back, and the frames that run between them.
// Programs and tests put them together. A step that doesn't come about throws Failure, which says what was missing.
#pragma once

#include <chrono>
#include <memory>
#include <optional>

#include "base/Format.h"
#include "base/Promise.h"
#include "client/Session/Client.h"
#include "frontend/terminal/GameClock.h"

namespace LocalServer::Kv7 {
class LocalServer_Zelkor;
}
namespace Logger {
class ILogger;
}

namespace Terminal {

struct Failure : Error {
  using Error::Error;
};
// The zone has thrown the player out. Go on with Restart and another login.
struct Disconnected : Failure {
  using Failure::Failure;
};

class Session {
 public:
  struct Options {
    Str DataRoot;                                           // the game's data; absent if the tables are loaded
    Str Hero = "Warrior";                                   // the class of a new family's first one, a row of "PC"
    bool RealTime = false;                                  // a frame takes as long as it shows; otherwise as long as it needs
    Func<void(const Str& line)> Tell;                       // what a player would want to read
    Func<void(const Packet::PKS_BASE& request)> OnRequest;  // whatever the client asks of the zone
    Func<void(bool isOver)> OnFrame;                        // hears the beginning and the end of each frame
  };
  // The values of the played character that the service keeps.
  struct Gains {
    int32_t Level = 0;
    int64_t Exp = 0;
    int32_t JobExp = 0;  // of all jobs
    int32_t Money = 0;
  };

  // The client with its zone, ready to log in. One session at a time.
  explicit Session(Options options);
  Session(const Session&) = delete;
  ~Session();

  ClientLib::Client& Client;

  // Frames.

  void Frame();
  double FrameSeconds() const { return frameSeconds_; }  // of the game, that the last one took
  void Run(double seconds);
  // Until then; for so many seconds of the game at most, without those in which a service has yet to answer. `what`
  // completes "There was no ...".
  void WaitUntil(std::string_view what, Func<bool()> isDone, double seconds = 20);
  template <class T>
  auto Await(std::string_view what, const Promise<T>& promise) {
    promise.Catch([] {});  // it is told here
    WaitUntil(
        what, [&promise] { return !promise.IsPending(); }, 60);
    if (promise.IsRejected()) Rethrow(what, promise);
    if constexpr (!std::is_void_v<T>) return T(promise.Value());
  }
  // Until the services have answered whatever they were asked.
  void AwaitServices();
  // Makes the request until the zone grants it: what is just being stored can't be changed until a moment later. `result` is
  // the answer's.
  template <class Answer, class Code>
  void Obtain(std::string_view what, Code Answer::*result, auto request) {
    std::optional<Code> code;
    const auto listening = Client.OnPacketReceived.Subscribe([&](const Packet::PacketHandler::PacketHandledEventArgs& args) {
      if (const auto* answer = dynamic_cast<const Answer*>(args.Packet.get())) code = answer->*result;
    });
    for (int32_t tries = 5; code != Code::SUCCESS; --tries) {
      if (tries == 0) throw Failure(Format("There was no {0}: {1}", what, *code));
      if (code) Run(1);
      code.reset();
      request();
      WaitUntil(what, [&] { return code.has_value(); });
    }
    Run(0.1);  // word of some changes follows
  }

  // Throws a Failure if `seen` isn't what was expected.
  template <class T>
  void Expect(std::string_view what, const std::type_identity_t<T>& expected, const T& seen) {
    if (!(seen == expected)) throw Failure(Format("{0}: {1}, where {2} was to be expected.", what, seen, expected));
    Tell(Format("{0}: {1}, as expected.", what, seen));
  }
  void Tell(const Str& line) const {
    if (options_.Tell) options_.Tell(line);
  }

  // Steps.

  // Creates what isn't there yet: the family, and the character if the family has none. Returns the character's name.
  Str Login(const Str& serviceUrl, const Str& account, const Str& family, const Str& character);
  // As the last time.
  Str LoginAgain() { return Login(login_.ServiceUrl, login_.Account, login_.Family, login_.Character); }
  // Into the character's private field.
  void EnterField(const Str& character);
  // Whether the zone is entered and all is known of the player.
  bool IsPlayerReady() const;
  // The nearest object in sight that fits and is alive; null if there is none.
  Ptr<ClientLib::FieldObject> Nearest(Func<bool(const ClientLib::FieldObject&)> fits) const;
  // While none is in sight, the player looks around, all over the map, until `isOver`: then it is null.
  Ptr<ClientLib::FieldObject> FindNearest(
      std::string_view what, Func<bool(const ClientLib::FieldObject&)> fits, Func<bool()> isOver = [] { return false; });
  // An enemy, that is.
  static bool IsMonster(const ClientLib::FieldObject& fo);
  // The handle of the nearest one, of that class if one is named.
  int32_t FindMonster(std::string_view className = {});
  // Until the object is within reach of the skill.
  void WalkTo(int32_t handle, const ClientLib::SkillInstance& skill);
  void WalkTo(int32_t handle, double reach);
  // False if the zone refused it.
  bool UseSkill(ClientLib::SkillInstance& skill, int32_t targetHandle);
  // With whatever skill is ready, until one of the two is dead. Whether the player has won. A monster that has got out of
  // sight stands for the next of its kind, and a peaceful one for another that attacks.
  bool Fight(int32_t handle);
  // After the player's death, where the map begins.
  void Resurrect();
  // Back to the barrack, once all is saved. As long as the player is still there, things may be won: `look` sees them.
  void LeaveField(Func<void()> look = [] {});
  void Logout();
  void Restart();
  Gains Stored();

 private:
  bool IsAwaited() const;
  Ptr<ClientLib::SkillInstance> ChooseSkill() const;
  // Throws Disconnected if that was the last one.
  void FrameInZone();
  [[noreturn]] void Rethrow(std::string_view what, const Promise<>& promise);

  const Options options_;
  struct {
    Str ServiceUrl, Account, Family, Character;
  } login_;
  std::optional<GameClock> clock_;
  double frameSeconds_ = 1 / 60.;
  std::chrono::steady_clock::time_point lastFrame_;
  Str zonesFarewell_;
  Subscription farewells_;
  std::unique_ptr<LocalServer::Kv7::LocalServer_Zelkor> zone_;
};

}  // namespace Terminal
