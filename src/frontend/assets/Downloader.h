// Brings the bundles on the device up to date, where no publisher's patcher does it.
#pragma once

#include <deque>
#include <vector>

#include "base/Enum.h"
#include "base/Event.h"
#include "base/OrderedMap.h"
#include "engine/Scene.h"
#include "frontend/shell/HttpDownload.h"

struct AssetDownloadInfo {
  Str AssetBundleName;
  uint32_t Crc = 0;       // its version
  uint32_t Checksum = 0;  // CRC-32 of the file
  uint64_t ByteLength = 0;
};
using BundleVersions = OrderedMap<Str, uint32_t>;

// Both lists, the server's and the device's. FormatError if it can't be read.
std::vector<AssetDownloadInfo> ReadBundleList(std::string_view xml);
// What the device lacks of the server's list, or has in another version, or damaged. `held` becomes what it has of it.
std::vector<AssetDownloadInfo> FindOutdated(const std::vector<AssetDownloadInfo>& server, BundleVersions& held);
Str BundleFolder();   // on the device
Str SavedListPath();  // of what lies there
BundleVersions ReadSavedList();
void SaveDownloadedAssetBundleVersions(const BundleVersions& versions);

ENUM(DownloaderStatus, int32_t, NotStarted, Started, Done, Error);

class AssetBundleDownloader final : public engine::Component {
 public:
  DownloaderStatus Status = DownloaderStatus::NotStarted;
  uint64_t CurrentDownloadedBytes = 0;  // of the files that are there
  Str ErrMsg, DownloadFileName;         // why it ended; the newest file
  IDownloadMethod* Method;              // HTTP, unless a test brings another

  AssetBundleDownloader();
  // Goes on over many frames, with 1 to 3 files at a time, until Status is Done or Error. A later run replaces it.
  void Download(const Str& baseUrl, const std::vector<AssetDownloadInfo>& list, const BundleVersions& held, int32_t workers);
  // One file; the caller waits for its isDone.
  void Download(const Ref<DownloadTextRequest>& request);
  void Cleanup();

 private:
  struct Request {
    AssetDownloadInfo Info;
    int32_t RetryCount = 0;
    Str Error;
  };
  struct Run : Counted {
    Str baseUrl;
    std::deque<Request> queue;
    BundleVersions savedData;
    int32_t workers = 0;  // still at work
    double lastSaved = 0;
  };

  void Awake() override;
  void OnDestroy() override { Save(); }
  void Save();
  void Fail(const Str& message);
  static Routine<engine::Wait> Work(engine::Live<AssetBundleDownloader> self, Ref<Run> run);
  bool Take(Run& run, Request& request, const DownloadTextRequest& answer);

  Ref<Run> run_;  // under way
  HttpDownloadMethod http_;
  Subscription pausing_, quitting_;
};
