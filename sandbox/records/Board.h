#pragma once
#include "game/protocol/records/AvatarData.h"

namespace Sandbox {

using namespace Halvo;

/// Posts about a global topic, or on the board of a garden.
struct Board {
  static constexpr std::string_view KIND = "board";
  static constexpr size_t MAX_POSTS = 300;  // older posts are removed

  struct Post {
    int32_t Number = 0;
    std::string User, Text, ReplyTo;  // ReplyTo: code of the player who is answered
    int64_t Time = 0;                 // unique on this board, so it identifies the post
    std::string DeletedBy;            // code of the player who deleted it. Empty for visible posts
    OrderedMap<int64_t> Likes;        // time of each like by player, in the order of arrival
    std::vector<std::string> Reports;

    void Describe(auto& field) { FIELDS(field, Number, User, Text, ReplyTo, Time, DeletedBy, Likes, Reports); }
  };
  std::string Title;
  Audience Read = Audience::Everyone, Write = Audience::Everyone;
  int32_t Last = 0;
  std::vector<Post> Posts;

  void Describe(auto& field) { FIELDS(field, Title, Read, Write, Last, Posts); }

  Post& Add(std::string user, std::string text, int64_t now) {
    if (Posts.size() >= MAX_POSTS) Posts.erase(Posts.begin());
    Posts.push_back({++Last, std::move(user), std::move(text)});
    Posts.back().Time = Posts.size() > 1 ? std::max(now, Posts[Posts.size() - 2].Time + 1) : now;
    return Posts.back();
  }
};

/// Read marks and notifications of a player.
struct Reader {
  static constexpr std::string_view KIND = "reader";
  static constexpr size_t MAX_NOTES = 100;

  struct Note {
    int32_t Number = 0;
    std::string Type;  // "post", "reply", "like" or "delete"
    std::string User, Original, Reply;
    int32_t Count = 1;
    int64_t Time = 0;

    void Describe(auto& field) { FIELDS(field, Number, Type, User, Original, Reply, Count, Time); }
  };
  bool HasAgreed = false;
  OrderedMap<int32_t> Seen;  // number of the last post read, by topic
  std::vector<Note> Notes;
  int32_t Last = 0, New = 0;  // number of the last notification, and how many are unread
  int64_t LastPost = 0;       // time of the player's own last post

  void Describe(auto& field) { FIELDS(field, HasAgreed, Seen, Notes, Last, New, LastPost); }
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Board)
COMPILED_JSON(Sandbox::Reader)
