#include "engine/Device/Files.h"

#include <zlib.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "base/Errors.h"
#include "base/Files.h"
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
  const std::string file(path);
  std::error_code ignored;
  if (const fs::path folder = fs::path(file).parent_path(); !folder.empty()) fs::create_directories(folder, ignored);
  try {
    base::WriteFile(file, bytes);
    return true;
  } catch (const Error& error) {
    Log::Error(error.Message());
    return false;
  }
}

bool Files::Delete(const Str& path) {
  std::error_code error;
  fs::remove_all(path.view(), error);
  return !error;
}

void Files::DeleteEmptyFolders(const Str& folder) {
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(folder.view(), error)) {
    if (!entry.is_directory(error) || entry.is_symlink(error)) continue;
    DeleteEmptyFolders(entry.path().string());
    if (fs::is_empty(entry.path(), error)) fs::remove(entry.path(), error);
  }
}

uint32_t Files::Crc32(std::string_view bytes) {
  return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

uint32_t Files::Crc32OfFile(const Str& path) {
  std::ifstream file(path.c_str(), std::ios::binary);
  std::vector<char> piece(64 << 10);
  uLong sum = 0;
  do {
    file.read(piece.data(), static_cast<std::streamsize>(piece.size()));
    sum = crc32_z(sum, reinterpret_cast<const Bytef*>(piece.data()), static_cast<size_t>(file.gcount()));
  } while (file);
  return static_cast<uint32_t>(sum);
}

}  // namespace engine
