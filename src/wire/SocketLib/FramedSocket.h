// The common base of the client's and the server's stream sockets.
#pragma once

#include <atomic>
#include <vector>

#include "wire/SocketLib/FrameReader.h"
#include "wire/SocketLib/IStreamSocket.h"
#include "wire/SocketLib/TcpStream.h"

namespace SocketLib::StreamSocket {

class FramedSocket : public IStreamSocket {
 public:
  // The log texts that differ between the two.
  struct Texts {
    std::string_view Logger, Disconnecting, Disconnected;
  };

  // Before anything else.
  void Start();

  void OnReceive(Func<void(SocketData)> handler) override;
  void OnDisconnect(Func<void(SocketError)> handler) override;
  void Disconnect(std::string_view caller) override;
  bool IsConnected() const override { return !ended_; }
  std::string SocketHandle() const override { return stream_.Handle(); }

 protected:
  FramedSocket(TcpStream&& stream, const Texts& texts) : texts_(texts), stream_(static_cast<TcpStream&&>(stream)) {}
  // The classes above call it in their destructors, before the handlers miss what is theirs.
  void Stop() { stream_.Stop(); }
  // The buffer for the next frame.
  virtual SocketData NewBuffer() = 0;
  // Whether the other side may send such a message at all.
  virtual bool Accepts(uint16_t) const { return true; }
  // Throws for a body that neither side may send.
  static void Check(const SocketData& data, std::string_view type);
  // False, with a log line, once the connection ends.
  bool CanSend(std::string_view type) const;
  void SendFrame(const SocketData& data);

 private:
  void Received(std::string_view bytes);
  void Deliver(SocketData data);
  void Ended(SocketError error, TcpStream::Operation operation);
  void ReportEnd();

  const Texts& texts_;
  std::atomic<bool> disconnecting_ = false, ended_ = false;

  // Used on the I/O thread alone.
  FrameReader frames_;
  Func<void(SocketData)> onReceive_;
  Func<void(SocketError)> onDisconnect_;
  std::vector<SocketData> held_;  // until there is a handler
  SocketError error_ = SocketError::Success;

  TcpStream stream_;
};

}  // namespace SocketLib::StreamSocket
