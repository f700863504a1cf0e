// Records which requests arrive in which state of a client, to find requests
// that come too early or too late.
#pragma once

#include "base/DateTime.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Contracts/Enums.h"

namespace ZoneServerLib::Contracts {

class IReport {
 public:
  virtual bool Enabled() const { return false; }
  virtual Seq<Str> History() const { return empty; }
  virtual void Report(ClientState state, std::string_view packetName) = 0;

 protected:
  ~IReport() = default;
};

class NothingReport final : public IReport {
 public:
  void Report(ClientState, std::string_view) override {}
};

// The history is one text: each state with its packets.
class NormalReport final : public IReport {
 public:
  Seq<Str> History() const override;
  void Report(ClientState state, std::string_view packetName) override { packets_[state].Add(packetName); }

 private:
  OrderedMap<ClientState, OrderedSet<Str>> packets_;
};

class MemoryReport : public IReport {
 public:
  void Report(ClientState state, std::string_view packetName) override;

 protected:
  ~MemoryReport() = default;

  OrderedMap<ClientState, OrderedSet<Str>> packets_;
  OrderedMap<Str, OrderedSet<ClientState>> states_;
};

// Writes both directions to "report.txt" in the working folder, every ten seconds at most.
class DumpReport final : public MemoryReport {
 public:
  void Report(ClientState state, std::string_view packetName) override;

 private:
  DateTime lastDump_ = DateTime::UtcNow();
};

namespace PacketReport {
IReport& Report();
Seq<Str> StateHistory();
}  // namespace PacketReport

}  // namespace ZoneServerLib::Contracts
