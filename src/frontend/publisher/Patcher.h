// The publisher's patcher, which brings the game's data to phones. It reports what has come into `Reported`, on the main thread. Elsewhere
// there is none.
#pragma once

#include <cstdint>
#include <optional>

#include "base/Enum.h"
#include "base/Str.h"

namespace Patcher {

ENUM(BuildStatus, int32_t, Latest, UpdateNeeded, UpdateAvailable);
ENUM(PatchStatus, int32_t, Latest, UpdateNeeded, Downloading, Paused, Completed);

struct Failure {
  int32_t Code = 0;
  Str Message;
};
struct Report {
  std::optional<bool> IsReady;  // once it has begun, or failed to
  std::optional<BuildStatus> Build;
  std::optional<PatchStatus> Resources;
  int32_t Verified = 0, ToVerify = 0;
  uint64_t Done = 0, Total = 0;  // bytes of the download
  bool IsOver = false;           // the download
  std::optional<Failure> Error;  // of what was asked last
};
inline Report Reported;

struct IPatcher {
  virtual ~IPatcher() = default;
  virtual void Init() = 0;
  virtual void CheckBuild() = 0;
  virtual void CheckResource() = 0;
  virtual void StartDownload() = 0;
  virtual void ResumeDownload() = 0;
  virtual Str Folder() const = 0;  // where it keeps the bundles
};
// Null but for phones.
inline IPatcher* Current = nullptr;

}  // namespace Patcher
