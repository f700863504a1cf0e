// The client's state for one subject, such as the player's targets. A subject is a class that keeps its data to itself, and a
// member of the Client.
#pragma once

#include <cstdint>

namespace ClientLib {

class Client;

// What has ended. Each value includes those above it.
enum class Ended : int32_t {
  Zone,    // its objects, handles and places mean nothing in the next one
  Stay,    // on the server of the zones, which sends all of the character anew on each entry
  Session  // of the family
};

class Subject {
 public:
  explicit Subject(Client& client);  // from now on it is told what ends
  Subject(const Subject&) = delete;
  // Lets go of all that belonged to it.
  virtual void Forget(Ended what) = 0;

 protected:
  ~Subject() = default;
  Client& client_;
};

}  // namespace ClientLib
