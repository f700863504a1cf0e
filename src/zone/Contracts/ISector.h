// A square of a map's grid, so that searches only look at what is near.
#pragma once

#include "base/Seq.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class ISector {
 public:
  virtual int32_t X() { return {}; }
  virtual void X(int32_t value) {}
  virtual int32_t Y() { return {}; }
  virtual void Y(int32_t value) {}
  virtual Seq<Ptr<ISector>> Neighbors() { return {}; }
  virtual Seq<Ptr<IFieldObject>> GetObjects() { return {}; }
  virtual Seq<Ptr<IClient>> GetClients() { return {}; }
  virtual int32_t ClientCount() { return {}; }
  // In the neighbouring sectors.
  virtual int32_t CloseToClientCount() { return {}; }
  virtual bool HasClient() { return {}; }
  // Here or next to it.
  virtual bool CloseToClient() { return {}; }

 protected:
  ~ISector() = default;
};

}  // namespace ZoneServerLib::Contracts
