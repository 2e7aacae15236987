// The bulletin board: topics for all, and one board in each garden.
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
  std::vector<Thing> Topics;
  std::vector<PostRow> Posts;

  void Describe(auto& field) { FIELDS(field, Topics, Posts); }
};

constexpr size_t MAX_POST_LENGTH = 200, MAX_TITLE_LENGTH = 20, MAX_REASON_LENGTH = 400;

// ---- who may what

const Thing* FindTopic(std::string_view code) { return Tables::Find(ReadTables<BbsRows>().Topics, code); }

void MustBeOpen(const Transaction& deed) {
  if (deed.Now < deed.World.State.BoardEnd) throw Refused("bbs.unavailable");
}

bool IsAllowed(Transaction& deed, const std::string& owner, Audience Board::*audience) {
  if (owner == deed.Code) return true;
  const Relation relation(deed, owner);
  return IsIn(deed.Read<Board>(LandOf(owner)).*audience, relation.IsFriend) && !relation.IsApart();
}

/// Posts or notes, without those of people whom the player is not to meet.
template <class T> std::vector<const T*> ShownOf(Transaction& deed, const std::vector<T>& all) {
  std::vector<const T*> shown;
  for (const T& one : all) {
    if (!Relation(deed, one.User).IsApart()) shown.push_back(&one);
  }
  return shown;
}
std::vector<std::string> LikersOf(Transaction& deed, const Board::Post& post) {
  std::vector<std::string> users;
  for (auto& [user, time] : post.Likes) {
    if (!Relation(deed, user).IsApart()) users.push_back(user);
  }
  return users;
}

/// Refuses topics that there aren't and boards that the player may not read, or not write on.
std::string Check(Transaction& deed, std::string topic, Audience Board::*audience) {
  MustBeOpen(deed);
  const std::string owner(OwnerOf(topic));
  if (!FindTopic(topic) && (owner.empty() || !deed.Has<Player>(owner))) throw Refused("bbs.topicNotFound");
  if (owner.empty()) return topic;
  if (!IsAllowed(deed, owner, &Board::Read) || !IsAllowed(deed, owner, audience)) throw Refused("bbs.notPermitted");
  return topic;
}

std::string OwnTopic(const Transaction& deed, const std::optional<std::string>& topic) {
  if (topic != LandOf(deed.Code)) throw Refused("bbs.notPermitted");
  return *topic;
}

/// Clients name a board that has none after its owner.
std::string TitleOf(Transaction& deed, const std::string& topic) {
  if (const Thing* const row = FindTopic(topic)) return row->Name;
  return deed.Read<Board>(topic).Title;
}

// ---- posts by their ids

std::string IdOf(const std::string& topic, int32_t number) { return topic + "." + std::to_string(number); }

struct PostPlace {
  std::string Topic;
  int32_t Number = 0;
};
PostPlace Find(Transaction& deed, const std::optional<std::string>& id) {
  const std::string text = id.value_or("");
  const size_t dot = std::min(text.rfind('.'), text.size());
  const auto number = ParseNumber<int32_t>(std::string_view(text).substr(std::min(dot + 1, text.size())));
  return {Check(deed, text.substr(0, dot), &Board::Read), number.value_or(0)};
}
/// In a board that is read, or about to change.
auto& PostIn(auto& board, const PostPlace& place) {
  const auto post = std::ranges::find(board.Posts, place.Number, &Board::Post::Number);
  if (post == board.Posts.end() || !post->DeletedBy.empty()) throw Refused("bbs.postNotFound");
  return *post;
}
/// One that the player may read and answer.
auto& ShownPostIn(Transaction& deed, auto& board, const PostPlace& place) {
  auto& post = PostIn(board, place);
  if (Relation(deed, post.User).IsApart()) throw Refused("bbs.postNotFound");
  return post;
}

std::shared_ptr<BbsUserData> ToUser(Transaction& deed, const std::string& code) {
  constexpr size_t FOUR_DIGITS = 10'000;
  auto user = std::make_shared<BbsUserData>();
  if (!deed.Has<Player>(code)) return user;
  user->Code = code;
  user->Name = deed.Read<Player>(code).Name;
  user->ScreenId = int32_t(std::hash<std::string>()(code) % FOUR_DIGITS);
  return user;
}

/// Bodies go over the wire as on a web page.
std::string ForWeb(std::string text) {
  for (auto [sign, name] : {std::pair("&", "&amp;"), {"<", "&lt;"}, {">", "&gt;"}, {"\"", "&quot;"}}) {
    text = Strings::Replace(text, sign, name);
  }
  return text;
}

std::shared_ptr<BbsPostData> ToPost(Transaction& deed, const std::string& topic, const Board::Post& post) {
  auto data = std::make_shared<BbsPostData>();
  data->TopicId = topic;
  data->CreatedAt = post.Time;
  data->DeletedBy = post.DeletedBy;
  if (!post.DeletedBy.empty()) return data;
  data->PostId = IdOf(topic, post.Number);
  data->Body = ForWeb(post.Text);
  data->Liked = post.Likes.Has(deed.Code);
  data->LikeCount = int32_t(LikersOf(deed, post).size());
  data->User = ToUser(deed, post.User);
  data->ScreenId = data->User->ScreenId;
  if (!post.ReplyTo.empty()) data->ReplyUserTo = ToUser(deed, post.ReplyTo);
  return data;
}

// ---- pages, which go by what the client has already

/// From where to where: those right after one, those right before another, or the last. All are oldest first.
template <class List, class IsBefore>
std::pair<size_t, size_t> PageOf(const List& all, const auto& asked, IsBefore isBefore) {
  constexpr int32_t USUAL = 30, MAX_SIZE = 100;
  const auto size = size_t(asked.Size > 0 && asked.Size <= MAX_SIZE ? asked.Size : USUAL);
  const auto count = [&](const std::string& id, bool itself) {
    return size_t(std::ranges::count_if(all, [&](auto& one) { return isBefore(one, id, itself); }));
  };
  size_t begin = 0, end = all.size();
  if (const std::string since = asked.SinceId.value_or(""); !since.empty()) {
    begin = count(since, true);
    end = std::min(end, begin + size);
  } else {
    if (const std::string max = asked.MaxId.value_or(""); !max.empty()) end = count(max, false);
    begin = end - std::min(end, size);
  }
  return {begin, end};
}

/// Deleted posts have no id, so clients make one of who deleted it and its time.
bool IsBefore(const Board::Post& post, const std::string& id, bool itself) {
  const size_t digits = id.find_last_not_of("0123456789") + 1;
  const int64_t number = ParseNumber<int64_t>(std::string_view(id).substr(digits)).value_or(0);
  const bool hasNumber = digits > 0 && id[digits - 1] == '.';
  const int64_t own = hasNumber ? post.Number : post.Time;
  return own < number || (itself && own == number);
}

// ---- what one hears of it

void Notify(Transaction& deed, const std::string& user, const char* type, const std::string& original,
            const std::string& reply = {}) {
  if (user == deed.Code || !deed.Has<Player>(user)) return;
  Reader& reader = deed.Change<Reader>(user);
  Reader::Note note{0, type, deed.Code, original, reply};
  note.Time = deed.Now;
  const auto same = std::ranges::find_if(
      reader.Notes, [&](auto& old) { return note.Type == "like" && old.Type == "like" && old.Original == original; });
  if (same != reader.Notes.end()) {
    if (same->User == deed.Code) return;
    note.Count = same->Count + 1;
    reader.Notes.erase(same);
  }
  if (reader.Notes.size() >= Reader::MAX_NOTES) reader.Notes.erase(reader.Notes.begin());
  note.Number = ++reader.Last;  // the last ones are new, so no number is left out
  reader.Notes.push_back(std::move(note));
  ++reader.New;
}

}  // namespace

bool CanRead(Transaction& deed, const std::string& owner) { return IsAllowed(deed, owner, &Board::Read); }

void FillBoards(Transaction& deed) {
  constexpr int64_t PAUSE = 37 * MINUTE;
  std::vector<std::string> filled;
  const auto& neighbours = Tables::Get().Players;
  const auto& rows = ReadTables<BbsRows>().Posts;
  for (size_t i = 0; i < rows.size(); ++i) {
    const PostRow& row = rows[i];
    if (std::ranges::find(filled, row.Topic) == filled.end()) {
      if (deed.Has<Board>(row.Topic)) continue;
      filled.push_back(row.Topic);
    }
    const int64_t time = deed.Now - int64_t(rows.size() - i) * PAUSE;
    Board::Post& post = deed.Change<Board>(row.Topic).Add(row.User, row.Message, time);
    for (size_t like = 0; like < size_t(row.Likes); ++like) {
      post.Likes[neighbours[(i + like) % neighbours.size()].Code] = time + int64_t(like) * MINUTE;
    }
  }
}

COMMANDS(Bbs) {
  game.Add([](Transaction& deed, const BbsCheckAvailableCommand&) {
    BbsCheckAvailableData reply;
    reply.IsAvailable = deed.Now >= deed.World.State.BoardEnd;
    if (reply.IsAvailable) return reply;
    reply.Detail = std::make_shared<BbsCheckAvailableDetailData>();
    reply.Detail->Type = "unavailable";
    reply.Detail->Expired = deed.World.State.BoardEnd;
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

  // ---- topics

  game.Add([](Transaction& deed, const BbsTopicListCommand&) {
    MustBeOpen(deed);
    BbsTopicListData reply;
    for (const Thing& row : ReadTables<BbsRows>().Topics) {
      const auto posts = ShownOf(deed, deed.Read<Board>(row.Code).Posts);
      const int32_t* const seen = deed.Read<Reader>().Seen.Find(row.Code);
      auto& topic = *reply.List.emplace_back(std::make_shared<BbsTopicData>());
      topic.TopicId = row.Code;
      topic.Topic = row.Name;
      topic.IsNew = !posts.empty() && posts.back()->Number > (seen ? *seen : 0);
      topic.UpdatedAt = posts.empty() ? 0 : posts.back()->Time;
    }
    return reply;
  });
  game.Add([](Transaction& deed, const BbsTopicSaveCommand& asked) {
    BbsTopicSaveData reply;
    reply.TopicId = OwnTopic(deed, asked.TopicId);
    const bool isEmptied = Unicode::IsBlank(asked.Topic.value_or(""));
    deed.Change<Board>(reply.TopicId).Title = isEmptied ? "" : CheckText(asked.Topic, MAX_TITLE_LENGTH, "bbs.badword");
    reply.Topic = TitleOf(deed, reply.TopicId);
    return reply;
  });
  game.Add([](Transaction& deed, const BbsTopicSettingGetCommand& asked) {
    BbsTopicSettingGetData reply;
    reply.TopicId = OwnTopic(deed, asked.TopicId);
    reply.Read = int32_t(deed.Read<Board>(reply.TopicId).Read);
    reply.Write = int32_t(deed.Read<Board>(reply.TopicId).Write);
    return reply;
  });
  game.Add([](Transaction& deed, const BbsTopicSettingSaveCommand& asked) {
    Board& board = deed.Change<Board>(OwnTopic(deed, asked.TopicId));
    board.Read = Known<Audience>(asked.Read);
    board.Write = Known<Audience>(asked.Write);
  });

  // ---- posts

  game.Add([](Transaction& deed, const BbsPostListCommand& asked) {
    BbsPostListData reply;
    reply.TopicId = Check(deed, asked.TopicId.value_or(""), &Board::Read);
    reply.Topic = TitleOf(deed, reply.TopicId);
    const Board& board = deed.Read<Board>(reply.TopicId);
    const auto posts = ShownOf(deed, board.Posts);
    const auto [begin, end] = PageOf(
        posts, asked, [](auto* post, const std::string& id, bool itself) { return IsBefore(*post, id, itself); });
    for (size_t i = begin; i < end; ++i) reply.List.push_back(ToPost(deed, reply.TopicId, *posts[i]));
    reply.HasOlder = begin > 0;
    const int32_t* const seen = deed.Read<Reader>().Seen.Find(reply.TopicId);
    if (FindTopic(reply.TopicId) && board.Last > (seen ? *seen : 0))
      deed.Change<Reader>().Seen[reply.TopicId] = board.Last;
    return reply;
  });
  game.Add([](Transaction& deed, const BbsPostGetCommand& asked) {
    const PostPlace at = Find(deed, asked.PostId);
    return *ToPost(deed, at.Topic, ShownPostIn(deed, deed.Read<Board>(at.Topic), at));
  });

  game.Add([](Transaction& deed, const BbsPostCreateCommand& asked) {
    constexpr int64_t PAUSE = 3 * SECOND;
    const std::string topic = Check(deed, asked.TopicId.value_or(""), &Board::Write);
    if (!deed.Read<Reader>().HasAgreed && !deed.Me.IsBot) throw Refused("bbs.notPermitted");
    if (Unicode::IsBlank(asked.Body.value_or(""))) throw Refused("bbs.noMessage");
    std::string text = CheckLines(*asked.Body, MAX_POST_LENGTH, "bbs.badword"), to, original;
    if (asked.ReplyTo && !asked.ReplyTo->empty()) {
      const PostPlace at = Find(deed, asked.ReplyTo);
      if (at.Topic != topic) throw Refused("badRequest");
      to = ShownPostIn(deed, deed.Read<Board>(topic), at).User;
      original = *asked.ReplyTo;
    }
    if (!deed.Me.IsBot) {
      if (std::abs(deed.Now - deed.Read<Reader>().LastPost) < PAUSE) throw Refused("request.frequency");
      deed.Change<Reader>().LastPost = deed.Now;
    }
    Board::Post& post = deed.Change<Board>(topic).Add(deed.Code, std::move(text), deed.Now);
    post.ReplyTo = to;
    BbsPostCreateData reply;
    reply.PostId = IdOf(topic, post.Number);
    if (!to.empty()) Notify(deed, to, "reply", original, reply.PostId);
    if (const std::string owner(OwnerOf(topic)); owner != to) Notify(deed, owner, "post", reply.PostId, reply.PostId);
    return reply;
  });

  game.Add([](Transaction& deed, const BbsPostDeleteCommand& asked) {
    const PostPlace at = Find(deed, asked.PostId);
    Board& board = deed.Change<Board>(at.Topic);
    Board::Post& post = PostIn(board, at);
    const bool isWriter = post.User == deed.Code, isOwner = OwnerOf(at.Topic) == deed.Code;
    if (!isWriter && !isOwner) throw Refused("bbs.noRemove");
    if (!isWriter) Notify(deed, post.User, "delete", *asked.PostId);
    if (OwnerOf(at.Topic).empty()) {  // where all write, it leaves its place
      post.DeletedBy = "postOwner";
      post.Text.clear();
      post.Likes = {};
    } else {
      std::erase_if(board.Posts, [&](auto& one) { return one.Number == at.Number; });
    }
  });
  game.Add([](Transaction& deed, const BbsPostReportCommand& asked) {
    const PostPlace at = Find(deed, asked.PostId);
    auto& reports = PostIn(deed.Change<Board>(at.Topic), at).Reports;
    if (asked.Text.value_or("").size() > MAX_REASON_LENGTH * 4) throw Refused("badRequest");
    if (std::ranges::find(reports, deed.Code) != reports.end()) throw Refused("bbs.alreadyReported");
    reports.push_back(deed.Code);
    BbsPostReportData reply;
    reply.PostId = *asked.PostId;
    return reply;
  });

  // ---- likes

  game.Add([](Transaction& deed, const BbsLikeCommand& asked) {
    const PostPlace at = Find(deed, asked.PostId);
    Board::Post& post = ShownPostIn(deed, deed.Change<Board>(at.Topic), at);
    const bool isLiked = post.Likes.Has(deed.Code);
    if (!asked.Like) post.Likes.Remove(deed.Code);
    else if (!isLiked) post.Likes[deed.Code] = deed.Now;
    if (asked.Like && !isLiked) Notify(deed, post.User, "like", *asked.PostId);
    BbsLikeData reply;
    reply.PostId = *asked.PostId;
    reply.Liked = asked.Like;
    return reply;
  });
  game.Add([](Transaction& deed, const BbsPostLikeListCommand& asked) {
    const PostPlace at = Find(deed, asked.PostId);
    const Board::Post& post = ShownPostIn(deed, deed.Read<Board>(at.Topic), at);
    const std::vector<std::string> users = LikersOf(deed, post);
    const auto [begin, end] = PageOf(users, asked, [&](auto& user, const std::string& id, bool itself) {
      const auto place = std::ranges::find(users, id) - users.begin();
      return &user - users.data() < place + itself;
    });
    BbsPostLikeListData reply;
    reply.PostId = *asked.PostId;
    reply.Total = int32_t(users.size());
    reply.HasOlder = begin > 0;
    for (size_t i = begin; i < end; ++i) {
      reply.Likes.push_back(std::make_shared<BbsPostLikeData>());
      reply.Likes.back()->User = ToUser(deed, users[i]);
    }
    return reply;
  });

  // ---- what has happened to one's posts

  game.Add([](Transaction& deed, const BbsNotificationCheckCommand&) {
    const Reader& reader = deed.Read<Reader>();
    BbsNotificationCheckData reply;
    reply.New = int32_t(std::ranges::count_if(ShownOf(deed, reader.Notes),
                                              [&](auto* note) { return note->Number > reader.Last - reader.New; }));
    return reply;
  });
  game.Add([](Transaction& deed, const BbsNotificationListCommand& asked) {
    MustBeOpen(deed);
    if (deed.Read<Reader>().New > 0) deed.Change<Reader>().New = 0;
    const auto notes = ShownOf(deed, deed.Read<Reader>().Notes);
    const auto [begin, end] = PageOf(notes, asked, [](auto* note, const std::string& id, bool itself) {
      const int32_t number = ParseNumber<int32_t>(id).value_or(0);
      return note->Number < number || (itself && note->Number == number);
    });
    BbsNotificationListData reply;
    reply.HasOlder = begin > 0;
    for (size_t i = begin; i < end; ++i) {
      auto& item = *reply.List.emplace_back(std::make_shared<BbsNotificationData>());
      item.NotificationId = std::to_string(notes[i]->Number);
      item.Type = notes[i]->Type;
      item.Count = notes[i]->Count;
      item.User = ToUser(deed, notes[i]->User);
      item.CreatedAt = notes[i]->Time;
      item.Post = std::make_shared<BbsPostReplyData>();
      item.Post->Original = notes[i]->Original;
      item.Post->Reply = notes[i]->Reply;
    }
    return reply;
  });
}

}  // namespace Sandbox

COMPILE_JSON(Sandbox::Board)
COMPILE_JSON(Sandbox::Reader)
