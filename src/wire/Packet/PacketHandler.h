// Gives packets to the methods that take them. A handler class has one method
//
//   void OnPacketReceive(PKS_ZC_PING& pks);
//
// for each packet that it handles and calls SetHandler, from SetHandler.h, once; with
// private methods it names PacketHandler as a friend.
#pragma once

#include <cstdint>
#include <exception>
#include <typeinfo>
#include <vector>

#include "base/Event.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet {

class PacketHandler {
 public:
  struct PacketHandledEventArgs {
    uint16_t Id = 0;
    Ptr<PKS_BASE> Packet;
    int64_t Length = 0, ElapsedTime = 0;  // of the body in bytes, in milliseconds
  };
  struct PacketHandlingFailedEventArgs {
    const std::exception& Exception;
  };

  // After each call that returned, with the packet alone; and after each that failed.
  base::Event<PacketHandler&, const PacketHandledEventArgs&> PacketHandled;
  base::Event<PacketHandler&, const PacketHandlingFailedEventArgs&> PacketHandlingFailed;

  // An object with its class.
  struct Caller {
    template <class C>
    requires(!std::is_same_v<C, Caller>) Caller(C& object) : Object(&object), Class(&typeid(C)) {}
    void* Object;
    const std::type_info* Class;
  };

  // Registers the class's methods; false if that was done before. A second class for the same packet is an
  // ArgumentError.
  template <class C>
  bool SetHandler();

  // Calls the method for the id, if there is one. A failure goes to the log and to PacketHandlingFailed, never further.
  void DispatchPacket(Caller caller, uint16_t id, PKS_BASE& pks);

 private:
  struct Handler {
    void (*call)(void* object, PKS_BASE& pks) = nullptr;
    const std::type_info *type = nullptr, *packet = nullptr;
  };

  bool AddClass(const std::type_info& type);
  void Add(uint16_t id, const Handler& handler);
  template <class C, class P>
  void AddMethod(uint16_t id);

  std::vector<Handler> handlers_;  // by id
  std::vector<const std::type_info*> classes_;
};

}  // namespace Packet
