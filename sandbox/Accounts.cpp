#include "sandbox/Accounts.h"

#include "sandbox/Identity.h"

namespace Sandbox {
namespace {

std::string TokenAnswer(const std::string& token) {
  return ToJson(OrderedMap<OrderedMap<std::string>>{{"user", {{"token", token}}}});
}
/// Returns an argument. Throws an AccountError if the client has left it out.
std::string TextAt(const TobuKit::Serialization::Json& arguments, size_t place) {
  if (arguments.Count() <= place) throw AccountError(400, "api.invalidParameter");
  return arguments[place].As<std::string>();
}
/// Returns an ID that is short enough to be typed in on another phone.
std::string ReadableId(const Account& account) { return Fingerprint("player " + account.Id).substr(0, 10); }

}  // namespace

/// Returns the account of a device, which is identified by a secret ID.
Account Accounts::FindDevice(const std::string& id) {
  if (id.size() < 16) throw AccountError(400, "api.invalidParameter");
  const std::string known = Fingerprint(id).substr(0, Game::ID_SIZE);
  Account account = _game.Saved.Find<Account>(known).value_or(Account());
  account.Id = known;
  return account;
}

std::string Accounts::IssueToken(Account& account) {
  const std::string token = account.Id + RandomSecret(16);
  account.Token = Fingerprint(token);
  _game.Saved.Put(account.Id, account);
  CreatePlayerIfNeeded(account);
  return token;
}

void Accounts::CreatePlayerIfNeeded(const Account& account) {
  if (account.Player.empty() && !_firstStage.empty()) _game.CreatePlayer(account, _firstStage);
}

std::string Accounts::GardenOf(const GardenLink& link) {
  if (!link.Player.empty()) return link.Player;
  const auto account = _game.Saved.Find<Account>(link.Account);
  return account ? account->Player : "";
}

template <class T> void Accounts::CompleteLinks(const std::string& account, const std::string& player) {
  for (const std::string& name : _game.Saved.Keys<T>()) {
    auto link = _game.Saved.Find<T>(name);
    if (!link || !link->Player.empty() || link->Account != account) continue;
    link->Player = player;
    _game.Saved.Put(name, *link);
  }
}

std::string Accounts::MoveGarden(Account& to, const std::string& player, const std::function<void()>& saveLink) {
  if (player.empty()) throw AccountError(404, "migration.notFound");
  if (to.Player == player) return IssueToken(to);
  RecordStore::Batch change(_game.Saved);
  std::vector<std::string> former;
  for (const std::string& id : _game.Saved.Keys<Account>()) {
    auto old = _game.Saved.Find<Account>(id);
    if (!old || old->Player != player) continue;
    old->Player.clear();
    old->Token = old->Session = "moved";  // matches no fingerprint, so all old tokens are invalid
    to.IsZamu |= old->IsZamu;
    _game.Saved.Put(id, *old);
    CompleteLinks<Migration>(id, player);
    CompleteLinks<SignIn>(id, player);
    former.push_back(id);
  }
  to.Player = player;
  const std::string token = IssueToken(to);
  saveLink();
  change.Commit();
  for (const std::string& id : former) _game.DisconnectAccount(id);
  return token;
}

std::string Accounts::Answer(const std::string& method, const std::string& body) {
  const Any asked = Any::Deserialize(body);
  const Any& with = asked["arguments"];
  if (method == "signIn") {
    const std::string name = asked["account"].As<std::string>();
    SignIn signIn = _game.Saved.Find<SignIn>(name).value_or(SignIn());
    const std::string secret = RandomSecret(16);
    signIn.Code = Fingerprint(secret);
    _game.Saved.Put(name, signIn);
    return ToJson(OrderedMap<std::string>{{"authCode", name + " " + secret}});
  }

  const auto stage = asked["firstStage"].As<std::string>();
  _firstStage = stage.empty() ? _usualStage : stage;
  Account account = FindDevice(asked["deviceId"].As<std::string>());
  const bool isMoved = account.Token == "moved";
  if (method == "registerDevice") return _game.Saved.Put(account.Id, account), "{}";
  if (method == "updateDevice") return "{}";  // the request is accepted, but its data isn't stored
  if (method == "createUserToken") return TokenAnswer(IssueToken(account));
  if (method == "applyAccountMigration") return ApplyMigration(account, TextAt(with, 0), TextAt(with, 1));
  if (method == "applyGooglePlayMigration") return MigrateSigned(method, account, with);
  if (isMoved) throw AccountError(404, "user.notFound");
  if (method == "resetUserToken") return TokenAnswer(IssueToken(account));
  if (account.Token != Fingerprint(asked["userToken"].As<std::string>())) throw AccountError(401, "api.expired");
  if (method == "checkUserToken") return CreatePlayerIfNeeded(account), "{}";
  if (method == "getUserId") {
    return ToJson(OrderedMap<OrderedMap<std::string>>{{"user", {{"uid", ReadableId(account)}}}});
  }
  if (method == "createAccountMigration") return CreateMigration(account, TextAt(with, 0), TextAt(with, 1));
  if (method.ends_with("GooglePlayMigration")) return MigrateSigned(method, account, with);
  throw AccountError(404, "api.notFound");
}

std::string Accounts::CreateMigration(const Account& account, const std::string& id, const std::string& password) {
  if (id != ReadableId(account) || password.size() < 4) throw AccountError(400, "api.invalidParameter");
  const GardenLink link{account.Id, account.Player};
  RecordStore::Batch change(_game.Saved);
  for (const std::string& other : _game.Saved.Keys<Migration>()) {  // IDs of devices that had this garden before
    auto former = _game.Saved.Find<Migration>(other);
    if (!former || account.Player.empty() || GardenOf(*former) != account.Player) continue;
    former->Ends = 0;
    _game.Saved.Put(other, *former);
  }
  const std::string salt = RandomSecret(8);
  _game.Saved.Put(id, Migration{link, salt, Fingerprint(salt + password), _game.Now(), 0, 0});
  change.Commit();
  return "{}";
}

std::string Accounts::ApplyMigration(Account& account, const std::string& typedId, const std::string& password) {
  const std::string id = ReadTypedId(typedId);
  auto migration = _game.Saved.Find<Migration>(id);
  const std::string garden = migration ? GardenOf(*migration) : "";
  const bool isHere = !garden.empty() && account.Player == garden;
  if (!migration || (migration->Ends == 0 && !isHere)) throw AccountError(404, "migration.notFound");
  const int64_t blocked = migration->BlockedUntil - _game.Now();  // more than BLOCKED if the clock was set back
  if (blocked > 0 && blocked <= BLOCKED) throw AccountError(429, "migration.blocked");
  if (migration->Password != Fingerprint(migration->Salt + password)) {
    const bool isLast = ++migration->Tries >= MAX_TRIES;
    if (isLast) {
      migration->Tries = 0;
      migration->BlockedUntil = _game.Now() + BLOCKED;
    }
    _game.Saved.Put(id, *migration);
    throw isLast ? AccountError(429, "migration.blocked") : AccountError(403, "migration.verificationFailed");
  }
  return TokenAnswer(MoveGarden(account, garden, [&] {
    migration->Player = garden;
    migration->Ends = 0;
    _game.Saved.Put(id, *migration);
  }));
}

std::pair<std::string, Accounts::SignIn> Accounts::CheckSignIn(const std::string& code) {
  const size_t space = code.rfind(' ');
  const std::string name = code.substr(0, space);
  auto signIn = _game.Saved.Find<SignIn>(name);
  const bool isGood = signIn && space != code.npos && signIn->Code == Fingerprint(code.substr(space + 1));
  if (!isGood) throw AccountError(403, "migration.verificationFailed");
  signIn->Code.clear();
  _game.Saved.Put(name, *signIn);
  return {name, *signIn};
}

std::string Accounts::MigrateSigned(const std::string& method, Account& account, const Any& with) {
  auto [name, signIn] = CheckSignIn(TextAt(with, 0));
  // Replaces or removes the link even if it leads to another garden.
  const bool isForced = with.Count() > 1 && with[1].As<bool>();
  const std::string garden = GardenOf(signIn);
  const bool isSame = garden.empty() ? signIn.Account == account.Id : garden == account.Player;
  const auto setLink = [&, &name = name, &signIn = signIn](const GardenLink& link) {
    static_cast<GardenLink&>(signIn) = link;
    _game.Saved.Put(name, signIn);
  };
  if (method.starts_with("create")) {
    if (!isSame && !garden.empty() && !isForced) throw AccountError(409, "migration.duplicateGooglePlayId");
    setLink({account.Id, account.Player});
    return "{}";
  }
  if (!isSame && garden.empty()) throw AccountError(404, "migration.notFound");
  if (method.starts_with("apply"))
    return TokenAnswer(MoveGarden(account, garden, [&] { setLink({account.Id, garden}); }));
  const bool isRemoved = method.starts_with("remove");
  if (!isSame && !(isRemoved && isForced)) throw AccountError(409, "migration.userDiffer");
  if (isRemoved) setLink({});
  return "{}";
}

}  // namespace Sandbox
