#pragma once
#include "engine/net/WebRequest.h"
#include "game/core/Halvo.h"

namespace Halvo {

using FailureHandler = Callback<void(std::exception_ptr)>;

/// Sends a request and waits for its whole answer. The progress is told once a frame. What is not there, cut short or a
/// web page in place of a file throws, after the handler has heard of it. A full disk throws a FileError: the
/// connection is good.
Task<WebReply> Download(WebRequest request, std::string url, FailureHandler onFailedConnection,
                        Callback<void(const WebRequest&)> progress = {});

/// How many downloads the network or an ailing host has cost since the game began. What a host doesn't have is none,
/// unless it refuses even its list of all.
int LostDownloads();

}  // namespace Halvo
