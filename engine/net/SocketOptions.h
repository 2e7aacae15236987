#pragma once
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

#include <array>

namespace Engine {

constexpr int MAX_SECONDS_OF_SILENCE = 60;

/// Messages go out at once, and the system finds out within that time that the network is gone, whether somebody waits
/// for an answer or for what was sent to arrive.
inline void SetSocketOptions(int wire) {
  for (auto [level, name, value] : {std::array{SOL_SOCKET, SO_KEEPALIVE, 1},
                                    {IPPROTO_TCP, TCP_NODELAY, 1},
                                    {IPPROTO_TCP, TCP_KEEPIDLE, 20},
                                    {IPPROTO_TCP, TCP_KEEPINTVL, 10},
                                    {IPPROTO_TCP, TCP_KEEPCNT, 4},
                                    {IPPROTO_TCP, TCP_USER_TIMEOUT, MAX_SECONDS_OF_SILENCE * 1000}}) {
    setsockopt(wire, level, name, &value, sizeof(value));
  }
}

}  // namespace Engine
