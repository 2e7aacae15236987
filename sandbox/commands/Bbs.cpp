// Commands of the bulletin board: global topics, and a board for each garden.
#include "game/protocol/commands/Bbs.h"

#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "engine/base/Unicode.h"
#include "sandbox/Boards.h"
#include "sandbox/Places.h"
#include "sandbox/Residents.h"
#include "sandbox/records/Board.h"

namespace Sandbox {
namespace {

struct PostRow {
  std::string Topic, User, Message;
  int32_t Likes = 0;

  void Describe(auto& field) { FIELDS(field, Topic, User, Message, Likes); }
};
struct BbsRows {
  std::vector<ThingRow> Topics;
  std::vector<PostRow> Posts;

  void Describe(auto& field) { FIELDS(field, Topics, Posts); }
};

constexpr size_t MAX_POST_LENGTH = 200, MAX_TITLE_LENGTH = 20, MAX_REASON_LENGTH = 400;

// ---- Permissions

const ThingRow* FindTopic(std::string_view code) { return Tables::Find(ReadTables<BbsRows>().Topics, code); }

void MustBeOpen(const Transaction& transaction) {
  if (transaction.Now < transaction.World.State.BoardEnd) throw Refused("bbs.unavailable");
}

bool IsAllowed(Transaction& transaction, const std::string& owner, Audience Board::*audience) {
  if (owner == transaction.Code) return true;
  const Relation relation(transaction, owner);
  return IsInAudience(transaction.Read<Board>(GardenCodeOf(owner)).*audience, relation.IsFriend) &&
         !relation.IsBlockedEitherWay();
}

/// Returns the posts or notifications whose users neither block the player nor are blocked.
template <class T> std::vector<const T*> ShownOf(Transaction& transaction, const std::vector<T>& all) {
  std::vector<const T*> shown;
  for (const T& one : all) {
    if (!Relation(transaction, one.User).IsBlockedEitherWay()) shown.push_back(&one);
  }
  return shown;
}
std::vector<std::string> LikersOf(Transaction& transaction, const Board::Post& post) {
  std::vector<std::string> users;
  for (auto& [user, time] : post.Likes) {
    if (!Relation(transaction, user).IsBlockedEitherWay()) users.push_back(user);
  }
  return users;
}

/// Checks that the topic exists and that the player may read it, and is in `audience`. Returns the topic.
std::string Check(Transaction& transaction, std::string topic, Audience Board::*audience) {
  MustBeOpen(transaction);
  const std::string owner(OwnerOf(topic));
  if (!FindTopic(topic) && (owner.empty() || !transaction.Has<Player>(owner))) throw Refused("bbs.topicNotFound");
  if (owner.empty()) return topic;
  if (!IsAllowed(transaction, owner, &Board::Read) || !IsAllowed(transaction, owner, audience))
    throw Refused("bbs.notPermitted");
  return topic;
}

std::string OwnTopic(const Transaction& transaction, const std::optional<std::string>& topic) {
  if (topic != GardenCodeOf(transaction.Code)) throw Refused("bbs.notPermitted");
  return *topic;
}

/// Returns the title. Empty for a board without one, which clients then name after its owner.
std::string TitleOf(Transaction& transaction, const std::string& topic) {
  if (const ThingRow* const row = FindTopic(topic)) return row->Name;
  return transaction.Read<Board>(topic).Title;
}

// ---- Finding posts

std::string IdOf(const std::string& topic, int32_t number) { return topic + "." + std::to_string(number); }

struct PostPlace {
  std::string Topic;
  int32_t Number = 0;
};
PostPlace Find(Transaction& transaction, const std::optional<std::string>& id) {
  const std::string text = id.value_or("");
  const size_t dot = std::min(text.rfind('.'), text.size());
  const auto number = ParseNumber<int32_t>(std::string_view(text).substr(std::min(dot + 1, text.size())));
  return {Check(transaction, text.substr(0, dot), &Board::Read), number.value_or(0)};
}
/// Returns the post. Refuses if it doesn't exist or was deleted.
auto& PostIn(auto& board, const PostPlace& place) {
  const auto post = std::ranges::find(board.Posts, place.Number, &Board::Post::Number);
  if (post == board.Posts.end() || !post->DeletedBy.empty()) throw Refused("bbs.postNotFound");
  return *post;
}
/// Like PostIn(), but also refuses posts of players who block or are blocked.
auto& ShownPostIn(Transaction& transaction, auto& board, const PostPlace& place) {
  auto& post = PostIn(board, place);
  if (Relation(transaction, post.User).IsBlockedEitherWay()) throw Refused("bbs.postNotFound");
  return post;
}

std::shared_ptr<BbsUserData> ToUser(Transaction& transaction, const std::string& code) {
  constexpr size_t FOUR_DIGITS = 10'000;
  auto user = std::make_shared<BbsUserData>();
  if (!transaction.Has<Player>(code)) return user;
  user->Code = code;
  user->Name = transaction.Read<Player>(code).Name;
  user->ScreenId = int32_t(std::hash<std::string>()(code) % FOUR_DIGITS);
  return user;
}

/// Replaces special characters by HTML entities, as clients expect.
std::string ForWeb(std::string text) {
  for (auto [sign, name] : {std::pair("&", "&amp;"), {"<", "&lt;"}, {">", "&gt;"}, {"\"", "&quot;"}}) {
    text = Strings::Replace(text, sign, name);
  }
  return text;
}

std::shared_ptr<BbsPostData> ToPost(Transaction& transaction, const std::string& topic, const Board::Post& post) {
  auto data = std::make_shared<BbsPostData>();
  data->TopicId = topic;
  data->CreatedAt = post.Time;
  data->DeletedBy = post.DeletedBy;
  if (!post.DeletedBy.empty()) return data;
  data->PostId = IdOf(topic, post.Number);
  data->Body = ForWeb(post.Text);
  data->Liked = post.Likes.Has(transaction.Code);
  data->LikeCount = int32_t(LikersOf(transaction, post).size());
  data->User = ToUser(transaction, post.User);
  data->ScreenId = data->User->ScreenId;
  if (!post.ReplyTo.empty()) data->ReplyUserTo = ToUser(transaction, post.ReplyTo);
  return data;
}

// ---- Pages

/// Returns the range of entries after `SinceId`, before `MaxId`, or at the end. All lists begin with the oldest entry.
template <class List, class IsBefore>
std::pair<size_t, size_t> PageOf(const List& all, const auto& command, IsBefore isBefore) {
  constexpr int32_t USUAL = 30, MAX_SIZE = 100;
  const auto size = size_t(command.Size > 0 && command.Size <= MAX_SIZE ? command.Size : USUAL);
  const auto count = [&](const std::string& id, bool itself) {
    return size_t(std::ranges::count_if(all, [&](auto& one) { return isBefore(one, id, itself); }));
  };
  size_t begin = 0, end = all.size();
  if (const std::string since = command.SinceId.value_or(""); !since.empty()) {
    begin = count(since, true);
    end = std::min(end, begin + size);
  } else {
    if (const std::string max = command.MaxId.value_or(""); !max.empty()) end = count(max, false);
    begin = end - std::min(end, size);
  }
  return {begin, end};
}

/// Returns whether the post is older than the one with this id. Deleted posts have ids made from their time, like
/// "postOwner1617580800000".
bool IsBefore(const Board::Post& post, const std::string& id, bool itself) {
  const size_t digits = id.find_last_not_of("0123456789") + 1;
  const int64_t number = ParseNumber<int64_t>(std::string_view(id).substr(digits)).value_or(0);
  const bool hasNumber = digits > 0 && id[digits - 1] == '.';
  const int64_t own = hasNumber ? post.Number : post.Time;
  return own < number || (itself && own == number);
}

// ---- Notifications

void Notify(Transaction& transaction, const std::string& user, const char* type, const std::string& original,
            const std::string& reply = {}, int32_t count = 1) {
  if (user == transaction.Code || !transaction.Has<Player>(user)) return;
  Reader& reader = transaction.Change<Reader>(user);
  Reader::Note note{0, type, transaction.Code, original, reply, count};
  note.Time = transaction.Now;
  const auto same = std::ranges::find_if(
      reader.Notes, [&](auto& old) { return note.Type == "like" && old.Type == "like" && old.Original == original; });
  if (same != reader.Notes.end()) {
    if (same->User == transaction.Code) return;
    reader.Notes.erase(same);
  }
  if (reader.Notes.size() >= Reader::MAX_NOTES) reader.Notes.erase(reader.Notes.begin());
  note.Number = ++reader.Last;  // consecutive, because the last `New` numbers count as new
  reader.Notes.push_back(std::move(note));
  ++reader.New;
}

}  // namespace

bool CanRead(Transaction& transaction, const std::string& owner) { return IsAllowed(transaction, owner, &Board::Read); }

void FillBoards(Transaction& transaction) {
  constexpr int64_t PAUSE = 37 * MINUTE;
  std::vector<std::string> filled;
  const auto& bots = Tables::Get().Players;
  const auto& rows = ReadTables<BbsRows>().Posts;
  for (size_t i = 0; i < rows.size(); ++i) {
    const PostRow& row = rows[i];
    if (std::ranges::find(filled, row.Topic) == filled.end()) {
      if (transaction.Has<Board>(row.Topic)) continue;
      filled.push_back(row.Topic);
    }
    const int64_t time = transaction.Now - int64_t(rows.size() - i) * PAUSE;
    Board::Post& post = transaction.Change<Board>(row.Topic).Add(row.User, row.Message, time);
    for (size_t like = 0; like < size_t(row.Likes); ++like) {
      post.Likes[bots[(i + like) % bots.size()].Code] = time + int64_t(like) * MINUTE;
    }
  }
}

COMMANDS(Bbs) {
  game.Add([](Transaction& transaction, const BbsCheckAvailableCommand&) {
    BbsCheckAvailableData reply;
    reply.IsAvailable = transaction.Now >= transaction.World.State.BoardEnd;
    if (reply.IsAvailable) return reply;
    reply.Detail = std::make_shared<BbsCheckAvailableDetailData>();
    reply.Detail->Type = "unavailable";
    reply.Detail->Expired = transaction.World.State.BoardEnd;
    return reply;
  });
  game.Add([](const Reader& reader, const BbsAgreementGetCommand&) {
    BbsAgreementGetData reply;
    reply.Agreed = reader.HasAgreed;
    return reply;
  });
  game.Add([](Reader& reader, const BbsAgreementAgreeCommand&) {
    BbsAgreementAgreeData reply;
    reply.Agreed = reader.HasAgreed = true;
    return reply;
  });

  // ---- Topics

  game.Add([](Transaction& transaction, const BbsTopicListCommand&) {
    MustBeOpen(transaction);
    BbsTopicListData reply;
    for (const ThingRow& row : ReadTables<BbsRows>().Topics) {
      const auto posts = ShownOf(transaction, transaction.Read<Board>(row.Code).Posts);
      const int32_t* const seen = transaction.Read<Reader>().Seen.Find(row.Code);
      auto& topic = *reply.List.emplace_back(std::make_shared<BbsTopicData>());
      topic.TopicId = row.Code;
      topic.Topic = row.Name;
      topic.IsNew = !posts.empty() && posts.back()->Number > (seen ? *seen : 0);
      topic.UpdatedAt = posts.empty() ? 0 : posts.back()->Time;
    }
    return reply;
  });
  game.Add([](Transaction& transaction, const BbsTopicSaveCommand& command) {
    BbsTopicSaveData reply;
    reply.TopicId = OwnTopic(transaction, command.TopicId);
    const bool isEmptied = Unicode::IsBlank(command.Topic.value_or(""));
    transaction.Change<Board>(reply.TopicId).Title =
        isEmptied ? "" : CheckText(command.Topic, MAX_TITLE_LENGTH, "bbs.badword");
    reply.Topic = TitleOf(transaction, reply.TopicId);
    return reply;
  });
  game.Add([](Transaction& transaction, const BbsTopicSettingGetCommand& command) {
    BbsTopicSettingGetData reply;
    reply.TopicId = OwnTopic(transaction, command.TopicId);
    reply.Read = int32_t(transaction.Read<Board>(reply.TopicId).Read);
    reply.Write = int32_t(transaction.Read<Board>(reply.TopicId).Write);
    return reply;
  });
  game.Add([](Transaction& transaction, const BbsTopicSettingSaveCommand& command) {
    Board& board = transaction.Change<Board>(OwnTopic(transaction, command.TopicId));
    board.Read = Known<Audience>(command.Read);
    board.Write = Known<Audience>(command.Write);
  });

  // ---- Posts

  game.Add([](Transaction& transaction, const BbsPostListCommand& command) {
    BbsPostListData reply;
    reply.TopicId = Check(transaction, command.TopicId.value_or(""), &Board::Read);
    reply.Topic = TitleOf(transaction, reply.TopicId);
    const Board& board = transaction.Read<Board>(reply.TopicId);
    const auto posts = ShownOf(transaction, board.Posts);
    const auto [begin, end] = PageOf(
        posts, command, [](auto* post, const std::string& id, bool itself) { return IsBefore(*post, id, itself); });
    for (size_t i = begin; i < end; ++i) reply.List.push_back(ToPost(transaction, reply.TopicId, *posts[i]));
    reply.HasOlder = begin > 0;
    const int32_t* const seen = transaction.Read<Reader>().Seen.Find(reply.TopicId);
    const int32_t sent = end == posts.size() ? board.Last : end > 0 ? posts[end - 1]->Number : 0;
    if (FindTopic(reply.TopicId) && sent > (seen ? *seen : 0)) transaction.Change<Reader>().Seen[reply.TopicId] = sent;
    return reply;
  });
  game.Add([](Transaction& transaction, const BbsPostGetCommand& command) {
    const PostPlace at = Find(transaction, command.PostId);
    return *ToPost(transaction, at.Topic, ShownPostIn(transaction, transaction.Read<Board>(at.Topic), at));
  });

  game.Add([](Transaction& transaction, const BbsPostCreateCommand& command) {
    constexpr int64_t PAUSE = 3 * SECOND;
    const std::string topic = Check(transaction, command.TopicId.value_or(""), &Board::Write);
    if (!transaction.Read<Reader>().HasAgreed && !transaction.Client.IsBot) throw Refused("bbs.notPermitted");
    if (Unicode::IsBlank(command.Body.value_or(""))) throw Refused("bbs.noMessage");
    std::string text = CheckLines(*command.Body, MAX_POST_LENGTH, "bbs.badword"), to, original;
    if (command.ReplyTo && !command.ReplyTo->empty()) {
      const PostPlace at = Find(transaction, command.ReplyTo);
      if (at.Topic != topic) throw Refused("badRequest");
      to = ShownPostIn(transaction, transaction.Read<Board>(topic), at).User;
      original = *command.ReplyTo;
    }
    if (!transaction.Client.IsBot) {
      if (std::abs(transaction.Now - transaction.Read<Reader>().LastPost) < PAUSE) throw Refused("request.frequency");
      transaction.Change<Reader>().LastPost = transaction.Now;
    }
    Board::Post& post = transaction.Change<Board>(topic).Add(transaction.Code, std::move(text), transaction.Now);
    post.ReplyTo = to;
    BbsPostCreateData reply;
    reply.PostId = IdOf(topic, post.Number);
    if (!to.empty()) Notify(transaction, to, "reply", original, reply.PostId);
    if (const std::string owner(OwnerOf(topic)); owner != to)
      Notify(transaction, owner, "post", reply.PostId, reply.PostId);
    return reply;
  });

  game.Add([](Transaction& transaction, const BbsPostDeleteCommand& command) {
    const PostPlace at = Find(transaction, command.PostId);
    Board& board = transaction.Change<Board>(at.Topic);
    Board::Post& post = PostIn(board, at);
    const bool isWriter = post.User == transaction.Code, isOwner = OwnerOf(at.Topic) == transaction.Code;
    if (!isWriter && !isOwner) throw Refused("bbs.noRemove");
    if (!isWriter) Notify(transaction, post.User, "delete", *command.PostId);
    if (OwnerOf(at.Topic).empty()) {  // global topics keep deleted posts as a notice
      post.DeletedBy = "postOwner";
      post.Text.clear();
      post.Likes = {};
    } else {
      std::erase_if(board.Posts, [&](auto& one) { return one.Number == at.Number; });
    }
  });
  game.Add([](Transaction& transaction, const BbsPostReportCommand& command) {
    const PostPlace at = Find(transaction, command.PostId);
    auto& reports = PostIn(transaction.Change<Board>(at.Topic), at).Reports;
    if (command.Text.value_or("").size() > MAX_REASON_LENGTH * 4) throw Refused("badRequest");
    if (std::ranges::find(reports, transaction.Code) != reports.end()) throw Refused("bbs.alreadyReported");
    reports.push_back(transaction.Code);
    BbsPostReportData reply;
    reply.PostId = *command.PostId;
    return reply;
  });

  // ---- Likes

  game.Add([](Transaction& transaction, const BbsLikeCommand& command) {
    const PostPlace at = Find(transaction, command.PostId);
    Board::Post& post = ShownPostIn(transaction, transaction.Change<Board>(at.Topic), at);
    const bool isLiked = post.Likes.Has(transaction.Code);
    if (!command.Like) post.Likes.Remove(transaction.Code);
    else if (!isLiked) post.Likes[transaction.Code] = transaction.Now;
    if (command.Like && !isLiked) {
      const auto others = post.Likes.size() - size_t(post.Likes.Has(post.User));
      Notify(transaction, post.User, "like", *command.PostId, {}, int32_t(others));
    }
    BbsLikeData reply;
    reply.PostId = *command.PostId;
    reply.Liked = command.Like;
    return reply;
  });
  game.Add([](Transaction& transaction, const BbsPostLikeListCommand& command) {
    const PostPlace at = Find(transaction, command.PostId);
    const Board::Post& post = ShownPostIn(transaction, transaction.Read<Board>(at.Topic), at);
    const std::vector<std::string> users = LikersOf(transaction, post);
    const auto [begin, end] = PageOf(users, command, [&](auto& user, const std::string& id, bool itself) {
      const auto place = std::ranges::find(users, id) - users.begin();
      return &user - users.data() < place + itself;
    });
    BbsPostLikeListData reply;
    reply.PostId = *command.PostId;
    reply.Total = int32_t(users.size());
    reply.HasOlder = begin > 0;
    for (size_t i = begin; i < end; ++i) {
      reply.Likes.push_back(std::make_shared<BbsPostLikeData>());
      reply.Likes.back()->User = ToUser(transaction, users[i]);
    }
    return reply;
  });

  // ---- Notifications

  game.Add([](Transaction& transaction, const BbsNotificationCheckCommand&) {
    const Reader& reader = transaction.Read<Reader>();
    BbsNotificationCheckData reply;
    reply.New = int32_t(std::ranges::count_if(ShownOf(transaction, reader.Notes),
                                              [&](auto* note) { return note->Number > reader.Last - reader.New; }));
    return reply;
  });
  game.Add([](Transaction& transaction, const BbsNotificationListCommand& command) {
    MustBeOpen(transaction);
    const auto notes = ShownOf(transaction, transaction.Read<Reader>().Notes);
    const auto [begin, end] = PageOf(notes, command, [](auto* note, const std::string& id, bool itself) {
      const int32_t number = ParseNumber<int32_t>(id).value_or(0);
      return note->Number < number || (itself && note->Number == number);
    });
    const int32_t unsent =
        end == notes.size() ? 0 : transaction.Read<Reader>().Last - (end > 0 ? notes[end - 1]->Number : 0);
    BbsNotificationListData reply;
    reply.HasOlder = begin > 0;
    for (size_t i = begin; i < end; ++i) {
      auto& item = *reply.List.emplace_back(std::make_shared<BbsNotificationData>());
      item.NotificationId = std::to_string(notes[i]->Number);
      item.Type = notes[i]->Type;
      item.Count = notes[i]->Count;
      item.User = ToUser(transaction, notes[i]->User);
      item.CreatedAt = notes[i]->Time;
      item.Post = std::make_shared<BbsPostReplyData>();
      item.Post->Original = notes[i]->Original;
      item.Post->Reply = notes[i]->Reply;
    }
    if (transaction.Read<Reader>().New > unsent) transaction.Change<Reader>().New = unsent;
    return reply;
  });
}

}  // namespace Sandbox

COMPILE_JSON(Sandbox::Board)
COMPILE_JSON(Sandbox::Reader)
