/*
 * Gathers finished files from inotify in a queue and hands the front one to ResolveAction. Init
 * opens the inotify instance and has Watch add the folders; after that, OnUpdate counts the time,
 * drains the events through ReadChanges and waits for the front file to be free. A file that stays
 * open therefore holds up those behind it. Dispose ends the watching but keeps the queue, so later
 * updates still hand over what was found.
 */
#include "foundation/Util/FileSystemWatcherGroup.h"

#include <fcntl.h>
#include <fnmatch.h>
#include <sys/inotify.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstring>
#include <filesystem>

#include "base/Errors.h"
#include "base/Format.h"

namespace Util {

bool FileInfoExtensions::IsFileLocked(const char* path) {
  // O_NONBLOCK keeps the call from waiting, for example on a pipe without a writer.
  const int file = open(path, O_RDONLY | O_CLOEXEC | O_NONBLOCK);
  if (file < 0) {
    if (errno == EACCES || errno == EPERM) throw InvalidOperationError(Format("{0}: {1}", path, std::strerror(errno)));
    return true;
  }
  // The kernel grants a write lease only on a file that nobody else has open. Should somebody
  // open it meanwhile, the holder gets a signal: one that is ignored.
  fcntl(file, F_SETSIG, SIGURG);
  // Just EAGAIN counts as locked. Where leases aren't possible, the call fails with another error
  // and the file passes as free.
  const bool locked = fcntl(file, F_SETLEASE, F_WRLCK) < 0 && errno == EAGAIN;
  close(file);
  return locked;
}

void FileSystemWatcherGroup::Init(std::span<const Str> folders, std::string_view filter, bool includeSubfolders) {
  Dispose();
  inotify_ = inotify_init1(IN_NONBLOCK | IN_CLOEXEC);
  if (inotify_ < 0) throw InvalidOperationError(Format("Can't watch files: {0}", std::strerror(errno)));
  filter_ = filter;
  // Set before the loop, since Watch reads it.
  includeSubfolders_ = includeSubfolders;
  for (const Str& folder : folders)
    if (!Watch(std::filesystem::absolute(folder.view()).lexically_normal().string()))
      throw InvalidOperationError(Format("Can't watch {0}: {1}", folder, std::strerror(errno)));
}

bool FileSystemWatcherGroup::Watch(const std::string& folder) {
  // A file is complete when its writer closes it or puts it in its place.
  const uint32_t events = IN_CLOSE_WRITE | IN_MOVED_TO | IN_ONLYDIR | (includeSubfolders_ ? IN_CREATE : 0);
  const int watch = inotify_add_watch(inotify_, folder.c_str(), events);
  if (watch < 0) return false;
  folders_.emplace_back(watch, folder);
  std::error_code gone;  // a subfolder may vanish at any time
  if (includeSubfolders_)
    for (const auto& entry : std::filesystem::directory_iterator(folder, gone))
      if (entry.is_directory(gone) && !entry.is_symlink(gone)) Watch(entry.path().string());
  return true;
}

void FileSystemWatcherGroup::ReadChanges() {
  alignas(inotify_event) char buffer[16 * 1024];
  // The descriptor doesn't block: with no events left, read returns -1 and the loop ends.
  for (ssize_t size; (size = read(inotify_, buffer, sizeof buffer)) > 0;)
    for (const char* at = buffer; at < buffer + size;) {
      const auto& event = *reinterpret_cast<const inotify_event*>(at);
      // Moves on before the checks below, so that a skipped event can't be read again.
      at += sizeof event + event.len;
      const auto folder = std::find_if(folders_.begin(), folders_.end(), [&](const auto& f) { return f.first == event.wd; });
      // Events about the watch itself, such as its removal, carry no name.
      if (folder == folders_.end() || event.len == 0) continue;
      const std::string path = folder->second + "/" + event.name;
      if (event.mask & IN_ISDIR) {
        if (includeSubfolders_) Watch(path);
      } else if (!(event.mask & IN_CREATE) && fnmatch(filter_.c_str(), event.name, 0) == 0 &&
                 (changed_.empty() || changed_.front() != path)) {
        changed_.push_back(path);
      }
    }
}

void FileSystemWatcherGroup::OnUpdate(double step) {
  time_ += step;
  if (time_ < 0.1) return;
  if (inotify_ >= 0) ReadChanges();
  while (!changed_.empty() && !std::filesystem::exists(changed_.front())) changed_.pop_front();
  if (!changed_.empty()) {
    // Leaves time_ as it is, so the next call tries again without another 0.1 s of waiting.
    if (FileInfoExtensions::IsFileLocked(changed_.front().c_str())) return;
    const std::string path = changed_.front();
    if (ResolveAction) ResolveAction(path);
    // Removed after the action, so that a file whose action throws stays in front. The action may
    // itself call OnUpdate and empty the queue, hence the check.
    if (!changed_.empty()) changed_.pop_front();
  }
  // Keeps the rest: after a step of 0.25, 0.15 remains and the next call is due at once.
  time_ -= 0.1;
}

void FileSystemWatcherGroup::Dispose() {
  if (inotify_ >= 0) close(inotify_);
  inotify_ = -1;
  folders_.clear();
}

}  // namespace Util
