/*
 * Runs TCP connections and listeners on one I/O thread. Reads, writes and closes are posted to
 * that thread, which alone uses a connected socket; text to send crosses over in a locked buffer.
 * Posted work and pending operations share ownership of the Core, so it can outlive its TcpStream,
 * while Calls keeps the owner's handlers from running after Stop. Each Receive asks for one read,
 * so the owner sets the pace.
 */
#include "wire/SocketLib/TcpStream.h"

#include <asio/connect.hpp>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>
#include <atomic>
#include <cerrno>
#include <cstring>
#include <mutex>
#include <thread>
#include <vector>

#include "base/Errors.h"
#include "foundation/Logger/Log.h"
#include "wire/SocketLib/SocketHeader.h"

namespace SocketLib {
namespace {

using asio::ip::tcp;

// Starts with its first use. The context outlives everything that refers to it; the thread ends before the program's
// static objects do.
class IoThread {
 public:
  static asio::io_context& Context() {
    static IoThread thread;
    return thread.context_;
  }

 private:
  // The work guard keeps run() from returning while there is nothing to do; the hint 1 tells asio
  // that a single thread runs the context.
  IoThread() : context_(*new asio::io_context(1)), work_(context_.get_executor()), thread_([this] { Run(); }) {}
  ~IoThread() {
    context_.stop();
    thread_.join();
  }

  // A handler that throws doesn't end the others' connections.
  void Run() {
    // After an exception run() may simply be called again; only stop() ends the loop.
    while (!context_.stopped()) try {
        context_.run();
      } catch (const std::exception& error) {
        Logger::Log::Error("Socket", "{0}", error.what());
      }
  }

  asio::io_context& context_;
  asio::executor_work_guard<asio::io_context::executor_type> work_;
  // Declared last, so that the context and its guard are ready when the thread starts.
  std::thread thread_;
};

SocketError ErrorOf(const std::error_code& error) {
  // The end of the stream isn't a system error in asio, so an orderly close by the peer becomes
  // Success here.
  return error.category() == asio::error::get_system_category() ? static_cast<SocketError>(error.value()) : SocketError::Success;
}

// Handlers run while this is held, so that their owner can wait for a running one and then be sure that none follows.
class Calls {
 public:
  template <class F>
  void Run(F call) {
    std::lock_guard guard(lock_);
    if (!stopped_) call();
  }
  void Stop() {
    std::lock_guard guard(lock_);
    stopped_ = true;
  }

 private:
  // Recursive because a handler may let go of its owner, whose destructor then calls Stop on the
  // same thread while Run holds the lock.
  std::recursive_mutex lock_;
  bool stopped_ = false;
};

}  // namespace

std::string_view NameOf(SocketError error) {
  if (error == SocketError::Success) return "Success";
  const char* name = strerrorname_np(static_cast<int>(error));
  return name ? name : "Unknown";
}

struct TcpStream::Core : std::enable_shared_from_this<Core> {
  explicit Core(tcp::socket&& connected) : socket(std::move(connected)), received(SocketInfo::DefaultReceiveBufferSize) {
    std::error_code ignored;
    // Lets write_some return would_block; a blocking write would hold up the other connections on
    // this thread.
    socket.non_blocking(true, ignored);
    // Small frames go out at once instead of waiting to be joined with later ones.
    socket.set_option(tcp::no_delay(true), ignored);
    // Kept as text, so that both can still be read after the socket is closed. The peer stays
    // empty if its address can't be had.
    handle = std::to_string(socket.native_handle());
    if (const tcp::endpoint remote = socket.remote_endpoint(ignored); !ignored)
      peer = remote.address().to_string() + ':' + std::to_string(remote.port());
  }

  void Read() {
    if (ended) return;
    socket.async_read_some(asio::buffer(received), [self = shared_from_this()](const std::error_code& error, size_t size) {
      if (error) return self->End(ErrorOf(error), Operation::Receive);
      // The view points into the buffer that the next read overwrites, so onBytes must copy what
      // it wants to keep.
      self->calls.Run([&] { self->onBytes({self->received.data(), size}); });
    });
  }

  // Writes what there is until the system takes no more, then waits until it does.
  void Write() {
    // Cleared before pending is looked at: a Send that comes later posts a new Write. Cleared
    // afterwards, text added in between could be left lying.
    flushPosted = false;
    // While a wait is pending, further calls do nothing; its handler continues the writing.
    while (!ended && !waiting) {
      if (sent == sending.size()) {
        sending.clear();
        sent = 0;
        std::lock_guard guard(lock);
        if (pending.empty()) break;
        // Takes everything pending in one go and leaves the emptied string for the next Sends. The
        // lock isn't held during the write itself.
        sending.swap(pending);
      }
      std::error_code error;
      sent += socket.write_some(asio::buffer(sending.data() + sent, sending.size() - sent), error);
      if (error == asio::error::would_block) {
        waiting = true;
        // The error needs no look: after a close Write stops at ended, and otherwise the next
        // write_some reports it.
        socket.async_wait(tcp::socket::wait_write, [self = shared_from_this()](const std::error_code&) {
          self->waiting = false;
          self->Write();
        });
      } else if (error) {
        End(ErrorOf(error), Operation::Send);
      }
    }
  }

  void Close(SocketError reason) {
    // A last try to pass on what was sent before the Close. It may fail and end the connection
    // itself, hence the check that follows.
    Write();
    if (ended) return;
    std::error_code error;
    socket.shutdown(tcp::socket::shutdown_both, error);
    if (error) calls.Run([&] { Logger::Log::Error("Event_Disconnect", "CloseSocket Error {0}", error.message()); });
    End(reason, Operation::Receive);
  }

  void End(SocketError error, Operation operation) {
    // Only the first end counts. Closing the socket makes a pending read finish with an error,
    // which comes here again.
    if (ended) return;
    ended = true;
    std::error_code ignored;
    socket.close(ignored);
    calls.Run([&] {
      if (onEnd) onEnd(error, operation);
    });
  }

  Calls calls;
  OnBytes onBytes;
  OnEnd onEnd;
  std::string handle, peer;

  // Used on the I/O thread alone.
  tcp::socket socket;
  std::vector<char> received;
  std::string sending;
  size_t sent = 0;
  bool waiting = false, ended = false;

  std::atomic<bool> flushPosted = false;
  std::mutex lock;
  std::string pending;  // under the lock
};

TcpStream::~TcpStream() {
  if (core_) Stop();
}

void TcpStream::Start(OnBytes onBytes, OnEnd onEnd) {
  // Set without a lock, so call this before the first Receive: its post makes the handlers visible
  // to the I/O thread.
  core_->onBytes = static_cast<OnBytes&&>(onBytes);
  core_->onEnd = static_cast<OnEnd&&>(onEnd);
}

void TcpStream::Receive() {
  asio::post(core_->socket.get_executor(), [core = core_] { core->Read(); });
}

void TcpStream::Send(std::string_view head, std::string_view body) {
  {
    std::lock_guard guard(core_->lock);
    // Head and body go in under one lock, so that frames from different threads can't mix.
    core_->pending.append(head).append(body);
  }
  // One posted Write serves all Sends until it starts; three quick ones may need a single post.
  if (!core_->flushPosted.exchange(true)) asio::post(core_->socket.get_executor(), [core = core_] { core->Write(); });
}

void TcpStream::Close(SocketError reason) {
  asio::post(core_->socket.get_executor(), [core = core_, reason] { core->Close(reason); });
}

void TcpStream::Stop() {
  // No handler starts after this, so the Close below ends the connection without calling onEnd.
  core_->calls.Stop();
  Close();
}

void TcpStream::Post(Func<void()> task) {
  // Goes through calls, so a task still in the queue when the owner stops is skipped.
  asio::post(core_->socket.get_executor(), [core = core_, task = std::move(task)] { core->calls.Run(task); });
}

const std::string& TcpStream::Handle() const { return core_->handle; }
const std::string& TcpStream::Peer() const { return core_->peer; }

void ConnectTcp(std::string_view host, int32_t port, Func<void(TcpStream&&)> onConnect, Func<void(SocketError)> onFail) {
  asio::io_context& context = IoThread::Context();
  std::error_code error;
  std::vector<tcp::endpoint> endpoints;
  const auto found = tcp::resolver(context).resolve(host, std::to_string(port), tcp::resolver::numeric_service, error);
  // IPv6 addresses come first, and async_connect tries them in order: for "localhost" that can be
  // ::1 and then 127.0.0.1.
  for (const bool v6 : {true, false})
    for (const auto& entry : found)
      if (entry.endpoint().address().is_v6() == v6) endpoints.push_back(entry.endpoint());
  // A failed lookup also gives an empty result, so error needs no check of its own.
  if (endpoints.empty()) throw Error("not found host entry : " + std::string(host));

  // Shared so that the handler keeps the socket alive until the attempt is over; then it moves
  // into the Core.
  auto socket = std::make_shared<tcp::socket>(context);
  asio::async_connect(
      *socket, endpoints,
      [socket, onConnect = std::move(onConnect), onFail = std::move(onFail)](const std::error_code& error, const tcp::endpoint&) {
        if (error) return onFail(ErrorOf(error));
        onConnect(TcpStream(std::make_shared<TcpStream::Core>(std::move(*socket))));
      });
}

struct TcpListener::Core : std::enable_shared_from_this<Core> {
  Core() : acceptor(IoThread::Context()), pause(IoThread::Context()) {}

  void Accept() {
    // The acceptor may have been closed during the pause; returning ends the chain and lets go of
    // the Core.
    if (!acceptor.is_open()) return;
    acceptor.async_accept([self = shared_from_this()](const std::error_code& error, tcp::socket socket) {
      // Closing the acceptor cancels the pending accept, which is no failure to report or retry.
      if (error == asio::error::operation_aborted) return;
      self->calls.Run([&] {
        if (error) return self->onFail(ErrorOf(error));
        self->onAccept(TcpStream(std::make_shared<TcpStream::Core>(std::move(socket))));
      });
      if (!error) return self->Accept();
      // The process may be out of files: leave it time.
      self->pause.expires_after(std::chrono::milliseconds(100));
      self->pause.async_wait([self](const std::error_code&) { self->Accept(); });
    });
  }

  Calls calls;
  tcp::acceptor acceptor;
  asio::steady_timer pause;
  Func<void(TcpStream&&)> onAccept;
  Func<void(SocketError)> onFail;
};

TcpListener::TcpListener(int32_t port, int32_t backlog, Func<void(TcpStream&&)> onAccept, Func<void(SocketError)> onFail)
    : core_(std::make_shared<Core>()) {
  core_->onAccept = static_cast<Func<void(TcpStream &&)>&&>(onAccept);
  core_->onFail = static_cast<Func<void(SocketError)>&&>(onFail);
  const tcp::endpoint endpoint(tcp::v4(), static_cast<uint16_t>(port));
  try {
    core_->acceptor.open(endpoint.protocol());
    // Lets a restarted server bind its port while old connections still linger in TIME_WAIT.
    core_->acceptor.set_option(tcp::acceptor::reuse_address(true));
    core_->acceptor.bind(endpoint);
    core_->acceptor.listen(backlog);
  } catch (const std::system_error& error) {
    throw Error(error.what());
  }
  // Comes last, since a connection can reach the handlers on the I/O thread at once.
  core_->Accept();
}

TcpListener::~TcpListener() {
  // Waits for a running handler, so the owner may free what the handlers use once this returns.
  core_->calls.Stop();
  // From here on the system refuses connections, although the socket closes later.
  ::shutdown(core_->acceptor.native_handle(), SHUT_RDWR);
  asio::post(core_->acceptor.get_executor(), [core = core_] {
    std::error_code ignored;
    core->acceptor.close(ignored);
  });
}

int32_t TcpListener::Port() const {
  std::error_code ignored;
  // Gives the system's choice if the port was 0, and 0 if the address can't be read.
  return core_->acceptor.local_endpoint(ignored).port();
}

}  // namespace SocketLib
