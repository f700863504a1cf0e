// A session with the service that it needs, as fast as the machine can, in the sample world:
//
//   Play play;
//   play.Enter();
//   play->Fight(play->FindMonster());
#pragma once

#include <memory>
#include <string>

#include "base/Format.h"
#include "base/ProjectDir.h"
#include "frontend/terminal/Session.h"
#include "services/LocalServices/WebGameServer.h"

namespace Tests {

class Play {
 public:
  std::unique_ptr<LocalServices::WebGameServer> Service;
  std::string Story;  // what the player was told

  // Somebody may hear when a frame begins and when it is over. The sample world's folder, unless it is to be another.
  explicit Play(Func<void(bool isOver)> onFrame = {}, const Str& hero = "Warrior", const Str& dataRoot = Format("{0}/content", ProjectDir));
  ~Play();
  Terminal::Session* operator->() const { return session_.get(); }
  Terminal::Session& operator*() const { return *session_; }

  // With all that it had stored.
  void StartService(int32_t port = 0);
  // Logs in as "me", creating what is missing, and goes into the field.
  void Enter();
  // Says yes to a quest that waits for it, once it is offered.
  void AcceptWish(int32_t quest);
  // Of fields to come: so many monsters, all over the place. Every tenth is a wolf, if there are to be any.
  static void Populate(int32_t monsters, bool withWolves);

 private:
  const std::string dataRoot_, file_;
  std::unique_ptr<Terminal::Session> session_;
};

}  // namespace Tests
