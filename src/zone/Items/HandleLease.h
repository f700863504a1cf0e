// Owns a registered handle, with the id that it stands for, and unregisters it at its
// end; a thing that changes hands takes its lease along.
#pragma once

#include <cstdint>

#include "data/IES/GUID.h"

namespace ZoneServerLib {

class HandleLease {
 public:
  HandleLease() noexcept = default;
  explicit HandleLease(int32_t handle) noexcept : handle_(handle) {}
  HandleLease(HandleLease&& other) noexcept : handle_(other.Forget()) {}
  HandleLease& operator=(HandleLease&& other) noexcept {
    const HandleLease old(Forget());
    handle_ = other.Forget();
    return *this;
  }
  ~HandleLease() {
    if (handle_) IES::GUIDGroup::RemoveHandle(handle_);
  }

  int32_t Handle() const noexcept { return handle_; }
  // Ends the lease without unregistering the handle, and returns it.
  int32_t Forget() noexcept {
    const int32_t handle = handle_;
    handle_ = 0;
    return handle;
  }

 private:
  int32_t handle_ = 0;
};

}  // namespace ZoneServerLib
