/*
 * Packs the content folder into named bundles when constructed, then answers HTTP requests for
 * them by name, or for a list made from whatever is held at that moment. The constructor parses
 * tables into the shared IESTableManager, and PackTables turns them into bytes and hands them to
 * Put, which stores them with their checksum. Requests run on the HTTP server's thread while the
 * other methods are called from elsewhere, so one mutex guards the bundles and the status rule,
 * and the delay is atomic.
 */
#include "services/LocalServices/BundleServer.h"

#include <zlib.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "base/Files.h"
#include "base/Format.h"
#include "base/MsgPack.h"
#include "data/IES/DataFolder.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/Serialization/MessagePackSerializer.h"

namespace LocalServices {
namespace {

constexpr std::string_view kFolder = "/Linux/", kList = "LoadingData.xml";

// A bundle is a map of names and bytes.
std::string Pack(const std::map<std::string, std::string>& files) {
  MsgPack::Writer writer;
  writer.Map(files.size());
  for (const auto& [name, bytes] : files) {
    writer.Text(name);
    writer.Bytes(bytes);
  }
  return std::string(writer.view());
}

// Keys are bare file names without their folders, so names must be unique below `folder`: a second
// file of the same name would replace the first. A missing folder throws.
std::map<std::string, std::string> FilesBelow(const std::string& folder, std::string_view ending) {
  std::map<std::string, std::string> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
    if (entry.path().extension() == ending) files[entry.path().filename()] = ReadFile(entry.path().string());
  return files;
}

std::string PackTables() {
  const std::string bytes = IES::Serialization::MessagePackSerializer::Serialize(IES::IESTableManager::Tables());
  // Emptied after packing, so that the next bundle, such as that of another language, holds just
  // the tables parsed for it.
  IES::IESTableManager::Clear();
  return Pack({{"tables.bytes", bytes}});
}

}  // namespace

BundleServer::BundleServer(const std::string& dataRoot) : server_([this](const HttpServer::Request& request) { return Handle(request); }) {
  IES::IESTableManager::Clear();
  IES::ParseDataFolder(dataRoot.c_str());
  Put("data/load_when_boot_pack", PackTables());
  // Behaviour trees of client and zone.
  for (const char* folder : {"clientlib/load_when_boot/client_bt", "shared_client_zone/load_when_boot/server_bt"})
    Put(Format("data/{0}_pack", folder), Pack(FilesBelow(dataRoot + "/" + folder, ".xml")));
  // Each map's ground is a bundle, as players need few of them at a time.
  const std::string grounds = "shared_client_zone/zone_navmesh/";
  // A file "a.bytes" becomes the bundle "data/shared_client_zone/zone_navmesh/a", and inside it
  // the file keeps its ending.
  for (const auto& ground : FilesBelow(dataRoot + "/" + grounds, ".bytes"))
    Put("data/" + grounds + std::filesystem::path(ground.first).stem().string(), Pack({ground}));
  for (const auto& language : IES::FoldersIn(dataRoot + "/language")) {
    IES::ParseTablesBelow(language);
    Put("data/language/" + language.filename().string() + "_pack", PackTables());
  }
}

void BundleServer::SetStatus(Func<int32_t(std::string_view path)> rule) {
  const std::lock_guard lock(mutex_);
  status_ = std::move(rule);
}
void BundleServer::Put(const std::string& bundle, std::string bytes) {
  const std::lock_guard lock(mutex_);
  // Summed before the bytes are moved away below.
  const auto sum = static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
  bundles_[bundle] = {std::move(bytes), sum};
}

HttpServer::Answer BundleServer::Handle(const HttpServer::Request& request) {
  const std::lock_guard lock(mutex_);
  // Without a rule all is well. The rule runs under the lock, so it must not call SetStatus or Put
  // of this server: the mutex can't be locked twice by one thread.
  if (const int32_t status = status_ ? status_(request.Path) : 200; status != 200) return {.Status = status};
  std::string_view path = request.Path;
  if (!path.starts_with(kFolder)) return {.Status = 404};
  path.remove_prefix(kFolder.size());
  if (path != kList) {
    std::this_thread::sleep_for(std::chrono::duration<double>(delay_));
    const auto found = bundles_.find(path);
    return found == bundles_.end() ? HttpServer::Answer{.Status = 404} : HttpServer::Answer{.Body = found->second.Bytes};
  }
  std::string list = "<LoadingData>\n";
  for (const auto& [name, bundle] : bundles_)
    list +=
        Format("  <Info BundleName=\"{0}\" Version=\"{1}\" Checksum=\"{1}\" ByteLength=\"{2}\"/>\n", name, bundle.Sum, bundle.Bytes.size());
  return {.Body = list + "</LoadingData>\n"};
}

}  // namespace LocalServices
