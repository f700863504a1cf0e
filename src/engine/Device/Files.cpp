#include "engine/Device/Files.h"

#include <fcntl.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "base/Format.h"
#include "engine/Log.h"

namespace engine {

namespace fs = std::filesystem;

std::vector<Str> Files::Walk(const Str& folder) {
  const fs::path root(folder.view());
  std::vector<Str> found;
  std::error_code error;
  for (fs::recursive_directory_iterator at(root, fs::directory_options::skip_permission_denied, error), end; !error && at != end;
       at.increment(error))
    if (std::error_code unknown; at->is_regular_file(unknown)) found.push_back(at->path().lexically_relative(root).generic_string());
  std::sort(found.begin(), found.end());
  return found;
}

bool Files::Exists(const Str& path) {
  std::error_code error;
  return fs::is_regular_file(path.view(), error);
}

Str Files::Read(const Str& path) {
  if (!Exists(path)) return {};
  std::ifstream in(path.c_str(), std::ios::binary);
  if (!in) return {};
  return std::string{std::istreambuf_iterator<char>(in), {}};
}

bool Files::Write(const Str& path, std::string_view bytes) {
  const std::string file(path), fresh = file + ".new";
  std::error_code error;
  if (const fs::path folder = fs::path(file).parent_path(); !folder.empty()) fs::create_directories(folder, error);
  const int out = open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  bool isDone = out >= 0;
  for (size_t done = 0; isDone && done < bytes.size();) {
    const ssize_t count = write(out, bytes.data() + done, bytes.size() - done);
    isDone = count > 0;
    done += isDone ? static_cast<size_t>(count) : 0;
  }
  isDone = isDone && fsync(out) == 0;
  if (out >= 0) isDone = close(out) == 0 && isDone;
  isDone = isDone && std::rename(fresh.c_str(), file.c_str()) == 0;
  if (isDone) return true;
  unlink(fresh.c_str());
  Log::Error(Format("{0} can't be written", file));
  return false;
}

bool Files::Delete(const Str& path) {
  std::error_code error;
  fs::remove_all(path.view(), error);
  return !error;
}

uint32_t Files::Crc32(std::string_view bytes) {
  return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

}  // namespace engine
