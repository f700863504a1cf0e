// The publisher's patcher, which brings the game's data to phones. It reports what has come into `Reported`, on the main thread. Elsewhere
// there is none.
#pragma once

#include <cstdint>
#include <optional>

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Seq.h"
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
  Dict<Str, int64_t> Groups;     // their versions
  Dict<Str, Str> Files;          // what was brought, and where it lies
  std::optional<Failure> Error;  // of what was asked last
};
inline Report Reported;

// The patcher's settings. Texts that are empty keep the patcher's own.
struct Config {
  Str PackageName = "", FileRoot = "";  // empty: the program's own name, and the folder for what it stores
  bool DebugMode = false, AutoMoveToMarket = true, AllowsCellular = true;
  int32_t MaxDownload = 20;  // at a time; 0: as it likes
  Str Language = "", TextureFormat = "";
  int32_t QualityLevel = 0;
  double StorageRate = 1;
  Str CompletedMessage = "", ProgressMessage = "", FailedMessage = "";  // of the device's notes
};
inline Config Settings;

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
// Looks for the phone's patcher.
void Connect();

// Further operations, once it has begun. Without groups, all of them are meant; with `needVerify` it also looks into the files that are
// there.
void CheckResource(const Seq<Str>& groups, bool needVerify);
void CheckPatchVersion(const Seq<Str>& groups = {});                      // only whether there is a newer one
void CheckVersion(const Seq<Str>& groups = {}, bool needVerify = false);  // build and files in one, as older patchers do
void ValidateResource();
void StopDownload();
void RemoveAllPatch();
void MoveToMarket();
Seq<Str> GetFileList();
void SetFileList(const Seq<Str>& files);
// Of a file that it has brought; empty if there is none.
Str GetFilePath(std::string_view name);

}  // namespace Patcher
