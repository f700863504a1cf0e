/*
 * Finds out which bundles on the device differ from the server's list, fetches these and writes
 * them below BundleFolder. Download puts them into the queue of a Run, from which up to three
 * workers take their files; Take checks and stores each answer. The versions stored so far are
 * kept in the Run and saved now and then, on pause, on quitting, after a failure and at the end,
 * so that a later start can go on from there. A worker goes on only while run_ is still the Run it
 * began with.
 */
#include "frontend/assets/Downloader.h"

#include <algorithm>
#include <filesystem>
#include <pugixml.hpp>
#include <sstream>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/Application.h"
#include "engine/Device/Files.h"
#include "engine/Log.h"

using namespace engine;

namespace {

constexpr int32_t kMostTries = 3, kMostWorkers = 3;
constexpr double kSecondsPerSave = 10;

uint32_t ReadVersion(const pugi::xml_node& node, const char* name) {
  uint32_t value = 0;
  const pugi::xml_attribute attribute = node.attribute(name);
  // A missing attribute counts as 0, and the saved list needs that, as it is written without a
  // Checksum. Only a value that is there and can't be parsed throws.
  if (attribute && !TryParse(attribute.value(), value)) throw FormatError(Format("{0}=\"{1}\" is no version", name, attribute.value()));
  return value;
}

constexpr char kSavedList[] = "SavedData.xml";

// Names become paths below the bundles' folder. They must not lead out of it, nor to the list of what lies there.
bool IsSafe(std::string_view name) {
  // The first part alone is compared, so "SavedData.xml/a" is refused as well: Take would have to
  // clear the list away to make a folder of that name.
  if (name.substr(0, name.find('/')) == kSavedList) return false;
  for (std::string_view part : Split(name, '/'))
    if (part.empty() || part == "." || part == "..") return false;
  return true;
}

// Whether the device has that very file.
bool IsThere(const AssetDownloadInfo& info) {
  const Str path = Format("{0}{1}", BundleFolder(), info.AssetBundleName);
  std::error_code error;
  const uint64_t size = std::filesystem::file_size(path.view(), error);
  // A length of 0 means that the list gives none, and the checksum decides alone. The size is
  // compared first, which spares reading a file of the wrong length.
  return !error && (info.ByteLength == 0 || size == info.ByteLength) && Files::Crc32OfFile(path) == info.Checksum;
}

}  // namespace

std::vector<AssetDownloadInfo> ReadBundleList(std::string_view xml) {
  pugi::xml_document document;
  if (const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size()); !result)
    throw FormatError(Format("The list of bundles can't be read: {0}", result.description()));
  std::vector<AssetDownloadInfo> list;
  // Found at any depth, so the saved list, with its own root, can be read by the same function.
  for (const auto& found : document.select_nodes("//Info")) {
    const pugi::xml_node node = found.node();
    AssetDownloadInfo info{node.attribute("BundleName").value(), ReadVersion(node, "Version"), ReadVersion(node, "Checksum"),
                           node.attribute("ByteLength").as_ullong()};
    if (IsSafe(info.AssetBundleName))
      list.push_back(info);
    else
      Log::Error("Invalid Data Found");
  }
  return list;
}

std::vector<AssetDownloadInfo> FindOutdated(const std::vector<AssetDownloadInfo>& server, BundleVersions& held) {
  std::vector<AssetDownloadInfo> outdated;
  BundleVersions known;
  for (const AssetDownloadInfo& info : server) {
    const uint32_t* version = held.Find(info.AssetBundleName);
    // Crc is compared as the version, while IsThere goes by Checksum. The file is only looked at
    // if the version matches, since an outdated one is fetched anyway.
    const bool isCurrent = version && *version == info.Crc, isDamaged = isCurrent && !IsThere(info);
    if (version && !isDamaged) known[info.AssetBundleName] = *version;
    if (!isCurrent || isDamaged) outdated.push_back(info);
  }
  // Say the server has a in version 2 and b in version 1, and held names a, b and c, all in
  // version 1, with b's file broken. Then a and b are outdated, and held keeps only a with version
  // 1: b is dropped as damaged, c as unknown to the server.
  held = known;
  return outdated;
}

Str BundleFolder() { return Format("{0}/PUB/Resource/", Application::SavedPath); }
Str SavedListPath() { return Format("{0}{1}", BundleFolder(), kSavedList); }

BundleVersions ReadSavedList() {
  BundleVersions versions;
  const Str xml = Files::Read(SavedListPath());
  // Without a saved list nothing counts as held, and all bundles are outdated.
  if (xml.IsNull()) return versions;
  try {
    for (const AssetDownloadInfo& info : ReadBundleList(xml)) versions[info.AssetBundleName] = info.Crc;
  } catch (const FormatError& error) {
    // Then all is fetched anew.
    Log::Error(Format("{0}: {1}", SavedListPath(), error.what()));
    versions.clear();
  }
  return versions;
}
void SaveDownloadedAssetBundleVersions(const BundleVersions& versions) {
  if (versions.empty()) return;
  pugi::xml_document document;
  pugi::xml_node root = document.append_child("SavedData");
  for (const auto& [name, version] : versions) {
    pugi::xml_node node = root.append_child("Info");
    node.append_attribute("BundleName") = name.c_str();
    node.append_attribute("Version") = version;
  }
  std::ostringstream text;
  document.save(text, "  ", pugi::format_indent | pugi::format_no_declaration);
  Files::Write(SavedListPath(), text.str());
}

AssetBundleDownloader::AssetBundleDownloader() : Method(&http_) {}

void AssetBundleDownloader::Awake() {
  Object().SurvivesSceneChange = true;
  pausing_ = Application::OnPause.Subscribe([this](bool isPaused) {
    Log::Message(Format("OnApplicationPause : {0}", isPaused));
    if (isPaused) Save();
  });
  quitting_ = Application::OnQuit.Subscribe([this] { Save(); });
}

void AssetBundleDownloader::Save() {
  if (run_) SaveDownloadedAssetBundleVersions(run_->savedData);
}
void AssetBundleDownloader::Cleanup() {
  Log::Message("AssetBundleDownloader.Cleanup");
  Method->Cleanup();
}
void AssetBundleDownloader::Download(const Ref<DownloadTextRequest>& request) { StartRoutine(Method->Download(request)); }

void AssetBundleDownloader::Download(const Str& baseUrl, const std::vector<AssetDownloadInfo>& list, const BundleVersions& held,
                                     int32_t workers) {
  Log::Message(Format("assetBundleLoadBaseDir: {0}", BundleFolder()));
  Status = DownloaderStatus::Started;
  CurrentDownloadedBytes = 0;
  ErrMsg = {};
  // This also ends a run still under way: its workers keep the old Run, see that run_ is another
  // one and stop.
  const auto run = run_ = Ref<Run>::New();
  run->baseUrl = baseUrl;
  run->savedData = held;
  run->lastSaved = Time::realtime();
  for (const AssetDownloadInfo& info : list) run->queue.push_back({info});
  // Held between 1 and 3: 0 gives 1, and 8 gives 3. It is set before the first worker starts,
  // because with an empty queue a worker has nothing to do but count itself out.
  run->workers = std::clamp(workers, 1, kMostWorkers);
  for (int32_t left = run->workers; left > 0; --left) StartRoutine(Work(this, run));
}

void AssetBundleDownloader::Fail(const Str& message) {
  // Save needs run_, so it comes before run_ is cleared, which in turn stops the other workers.
  Save();
  run_ = nullptr;
  ErrMsg = message;
  Status = DownloaderStatus::Error;
}

// A worker that failed at a file tries it again before the next. After its run has ended, or was replaced, it does nothing more.
Routine<Wait> AssetBundleDownloader::Work(Live<AssetBundleDownloader> self, Ref<Run> run) {
  while (self->run_ == run && !run->queue.empty()) {
    Request request = run->queue.front();
    run->queue.pop_front();
    for (bool isTaken = false; !isTaken && self->run_ == run;) {
      const Str& name = request.Info.AssetBundleName;
      const auto answer = Ref<DownloadTextRequest>::New(run->baseUrl, name, request.Info.ByteLength);
      self->Download(answer);
      auto untilDone = Wait::While([answer] { return !answer->isDone; });
      co_yield untilDone;
      if (self->run_ == run) isTaken = self->Take(*run, request, *answer);
    }
  }
  // The last worker ends the run: of three, the first two leave at 2 and 1, and the third goes on
  // at 0. After Fail run_ is null, so the Error status isn't overwritten with Done.
  if (--run->workers > 0 || self->run_ != run) co_return;
  self->Save();
  self->run_ = nullptr;
  self->Status = DownloaderStatus::Done;
}

// False: it has to be fetched again, unless that was the last try.
bool AssetBundleDownloader::Take(Run& run, Request& request, const DownloadTextRequest& answer) {
  const Str& name = request.Info.AssetBundleName;
  if (!answer.error.empty()) {
    request.Error = Format("{0} : {1}", answer.error, name);
    Log::Warning(Format("파일 다운로드 오류. - 재시도 : {0}. The download has failed, and begins again.", name));
  } else if (Files::Crc32(answer.bytes) != request.Info.Checksum) {
    request.Error = "invalid checksum";
    Log::Warning(Format("파일 체크섬이 다름. - 재시도 : {0}. The file isn't whole, and is fetched again.", name));
  } else {
    // A former bundle may have become a folder, and the other way round.
    for (size_t slash = 0; (slash = name.view().find('/', slash)) != std::string_view::npos; ++slash)
      if (const Str above = Format("{0}{1}", BundleFolder(), name.view().substr(0, slash)); Files::Exists(above)) Files::Delete(above);
    const Str path = Format("{0}{1}", BundleFolder(), name);
    if (std::error_code unknown; std::filesystem::is_directory(path.view(), unknown)) Files::Delete(path);
    // A file that can't be written isn't tried again but ends the whole run. The true below only
    // says that the request is dealt with.
    if (!Files::Write(path, answer.bytes)) {
      Log::Error(Format("파일 저장 실패. : {0}. The file can't be written.", name));
      Fail(Format("file save error : {0}", name));
      return true;
    }
    // Noted only after the file is written. If the run breaks off earlier, the old version or none
    // is on record, and the bundle is fetched next time.
    run.savedData[name] = request.Info.Crc;
    CurrentDownloadedBytes += request.Info.ByteLength;
    DownloadFileName = name;
    if (Time::realtime() - run.lastSaved > kSecondsPerSave) {
      run.lastSaved = Time::realtime();
      Save();
    }
    return true;
  }
  // Failed downloads and wrong checksums share one count. When it reaches 3 the whole run fails,
  // with the reason of the last try.
  if (++request.RetryCount < kMostTries) return false;
  Log::Error(Format("파일 다운로드 실패 : {0}. The download has failed.", name));
  Fail(request.Error);
  return true;
}
