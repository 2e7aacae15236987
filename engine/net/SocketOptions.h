#pragma once
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

#include <array>

namespace Engine {

constexpr int MAX_SECONDS_OF_SILENCE = 60;

/// Sends messages without delay, and lets the system detect a broken network within MAX_SECONDS_OF_SILENCE, whether
/// data is being sent or awaited.
inline void SetSocketOptions(int socket) {
  for (auto [level, name, value] : {std::array{SOL_SOCKET, SO_KEEPALIVE, 1},
                                    {IPPROTO_TCP, TCP_NODELAY, 1},
                                    {IPPROTO_TCP, TCP_KEEPIDLE, 20},
                                    {IPPROTO_TCP, TCP_KEEPINTVL, 10},
                                    {IPPROTO_TCP, TCP_KEEPCNT, 4},
                                    {IPPROTO_TCP, TCP_USER_TIMEOUT, MAX_SECONDS_OF_SILENCE * 1000}}) {
    setsockopt(socket, level, name, &value, sizeof(value));
  }
}

}  // namespace Engine
