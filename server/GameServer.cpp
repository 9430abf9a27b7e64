/*
 * Runs the game world on a thread of its own, where one io_context carries HTTP requests, socket
 * messages, the clock and actions from other threads, so these take turns and need no locks. A
 * request first lets due scheduled actions run, then draws its mishap, and reaches the dispatcher
 * unless the mishap, a published file or an unreadable body settles it earlier. The answer returns
 * through a function that applies the mishap. Start prepares everything before the thread exists,
 * Run carries an action over to that thread and waits for it, and Stop ends the thread before it
 * saves the world a last time.
 */
#include "server/GameServer.h"

#include "engine/Log.h"
#include "foundation/text/Text.h"
#include "net/transport/ReadyWork.h"
#include "net/transport/SocketIoPacket.h"
#include "server/Dispatcher.h"
#include "server/records/OldWorld.h"
#include "server/rules/BrokenReferences.h"
#include "server/rules/Guilds.h"
#include "server/rules/NewPlayer.h"
#include "server/sample/GuildLife.h"
#include "server/sample/SampleChannels.h"
#include "server/sample/SampleWorld.h"
#include "server/sample/Veteran.h"
#include "server/transport/Listener.h"
#include "server/transport/Query.h"
#include "json/Find.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/packaged_task.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>

#include <future>
#include <thread>

namespace Tzor::Server {

namespace SocketIo = Client::SocketIo;

namespace {

// An action due in 12 ms runs at roughly the 15 ms tick if no request arrives earlier, since
// requests run due actions too.
constexpr std::chrono::milliseconds SCHEDULE_STEP{5};

HttpResponse ToHttp(Answer answer)
{
    if (!answer.error)
        return {200, "application/json", std::make_shared<const std::string>(std::move(answer.envelope))};
    const int code = answer.error->statusCode;
    AddMember(answer.envelope, "error", Json::WriteText(*answer.error));
    // The error's code becomes the HTTP status only from 400 to 599. A code such as 0 or 200 is
    // sent as 400, so that a failure never looks like a success.
    return {code >= 400 && code < 600 ? code : 400, "application/json",
            std::make_shared<const std::string>(std::move(answer.envelope))};
}

Mishap DrawMishap(Misfortune& misfortune, const Request& request)
{
    return misfortune.DrawFor(Json::ValueOr(request.headers, "tzor-req-id"), request.path);
}

} // namespace

// Exists from a successful Start until Stop. Its callbacks hold its address, so it must stay where
// it was created; GameServer therefore keeps it behind a pointer.
struct GameServer::Running
{
    explicit Running(const Settings& settings) : timer(context), dispatcher(world)
    {
        world.onNewAccount = settings.onNewAccount;
        // The worker's finishing steps change the world, so they are posted to the context instead
        // of running on the worker's thread.
        world.worker.post = [this](Worker::Finish finish) { boost::asio::post(context, std::move(finish)); };
        world.schedule.afterwards = [this] { world.announcer.Announce(); };
        world.matchmaking.secondsUntilBot = settings.secondsUntilBot;
        world.matchmaking.secondsUntilOpponent = settings.secondsUntilOpponent;
        world.sockets.onPresence = [this](const std::string& account, bool online) {
            world.matches.OnPresence(account, online);
            // A player who goes offline loses the subscriptions to all channels and has to
            // subscribe again after coming back.
            if (!online)
                for (auto& [channel, accounts] : world.subscribers)
                    accounts.erase(account);
        };
    }

    // Fills the world with what was stored, or makes a new one. Returns an error text, empty on success.
    std::string FillWorld(const Settings& settings)
    {
        const OldWorld old(settings.storeFile);
        const bool isNew = world.file.IsNew();
        // An old store takes precedence over sample inhabitants, and both are considered only if
        // the world's file is new. A file that already has content is never mixed with either.
        if (isNew && old.Exists()) {
            if (std::string failure = old.Read(world); !failure.empty())
                return failure;
        } else if (isNew && settings.inhabited) {
            Inhabit(world);
        }
        MendReferences(world);
        // Saving comes before the old store is set aside. If it fails, the old store is still in
        // its place and nothing is lost.
        if (!world.file.Save())
            return "can't keep the players: " + world.file.Failure();
        if (isNew && old.Exists())
            old.SetAside();
        else if (isNew && !settings.storeFile.empty())
            Engine::LogInfo("there were no players in {}, so a new world begins", settings.storeFile.string());
        // These steps build on the records, so they have to come after the world is filled and
        // mended. The dispatcher, for one, takes over its kept answers here.
        world.accounts.IndexTokens();
        world.matchmaking.Resume();
        world.matches.Resume();
        dispatcher.Resume();
        world.announcer.FollowCalendar();
        LiveInGuilds(world);
        LiveInGlade(world);
        return {};
    }

    Listener::Handler MakeHandler()
    {
        return {.onRequest = [this](HttpRequest request,
                                    Listener::Handler::Respond respond) { OnRequest(std::move(request), respond); },
                .onOpen = [this](const SocketPtr& socket) { OnOpen(socket); },
                .onMessage = [this](const SocketPtr& socket, std::string message) { OnMessage(socket, message); },
                .onClose = [this](const SocketPtr& socket) { world.sockets.Remove(socket); }};
    }

    void OnRequest(HttpRequest http, const Listener::Handler::Respond& respond)
    {
        world.schedule.Run(); // actions that are due come before the request
        // "/a/b?x=1" gives the path "/a/b". Without a question mark, find returns npos and substr
        // keeps the whole target.
        Request request{.path = http.target.substr(0, http.target.find('?')),
                        .headers = std::move(http.headers),
                        .sender = std::move(http.sender)};
        const Mishap mishap = DrawMishap(world.misfortune, request);
        // Captures copies, not references, because the dispatcher may answer long after OnRequest
        // has returned. The mishap is drawn once, so it stays the same whichever branch answers.
        const auto answer = [this, mishap, respond](HttpResponse response) {
            Respond(respond, std::move(response), mishap);
        };
        // A refused request never reaches the dispatcher and changes nothing. With LOST or CUT it
        // is carried out and only the response disappears, which is the case that the dispatcher's
        // kept answers are for.
        if (mishap == Mishap::REFUSED)
            answer(ToHttp({.error = world.misfortune.Settings().error}));
        else if (const HttpResponse* file = world.content.Find(request.path))
            answer(*file);
        else if (!ReadBody(http, request))
            answer(ToHttp({.error = Refuse()}));
        else
            dispatcher.Handle(request, nullptr, [answer](Answer answered) { answer(ToHttp(std::move(answered))); });
    }

    void Respond(const Listener::Handler::Respond& respond, std::optional<HttpResponse> response, Mishap mishap)
    {
        if (mishap == Mishap::LOST || mishap == Mishap::CUT)
            response.reset();
        // The response is still there, since only LOST and CUT empty it. Its body pointer is
        // replaced, not the text behind it, so a published file that shares the text stays intact.
        // Status and content type remain, and the client finds out only when it parses the body.
        if (mishap == Mishap::GARBAGE)
            response->body = std::make_shared<const std::string>("<html>");
        const double delay = world.misfortune.DrawDelay();
        if (delay <= 0)
            respond(std::move(response));
        else
            world.schedule.After(delay, [respond, response] { respond(response); });
    }

    static bool ReadBody(const HttpRequest& http, Request& request) // false if the body can't be understood
    {
        // The headers have already been moved out of `http`, so they are checked in `request`.
        if (!std::ranges::all_of(request.headers, [](const auto& entry) { return Trevane::IsValidUtf8(entry.second); }))
            return false;
        try {
            if (http.method == "GET")
                request.body = ParseQuery(http.target);
            else if (!http.body.empty())
                request.body = Json::ParseText(http.body);
            // A request other than GET with an empty body gets here too. Its body stays null,
            // which Call::Body turns into a default record.
            return true;
        } catch (const Json::Error&) {
            return false;
        }
    }

    void OnOpen(const SocketPtr& socket)
    {
        world.sockets.Add(socket);
        // The Engine.IO handshake has to be the first packet on the connection; the Socket.IO
        // connect packet is only understood after it.
        socket->Send(SocketIo::WriteEnginePacket(SocketIo::EngineType::OPEN,
                                                 Json::WriteText(SocketIo::Handshake{.sid = NewId()})));
        socket->Send(SocketIo::WritePacket({.type = SocketIo::PacketType::CONNECT}));
    }

    void OnMessage(const SocketPtr& socket, const std::string& message)
    {
        // Two protocols are nested here: the Engine.IO packet is the outer one, and its MESSAGE
        // type carries a Socket.IO packet. Text that fits neither closes the socket.
        const auto engine = SocketIo::ParseEnginePacket(message);
        if (!engine || engine->type == SocketIo::EngineType::CLOSE)
            return socket->Close();
        // The data of the ping goes back in the pong, so "2probe" is answered by "3probe".
        if (engine->type == SocketIo::EngineType::PING)
            return socket->Send(SocketIo::WriteEnginePacket(SocketIo::EngineType::PONG, engine->data));
        if (engine->type != SocketIo::EngineType::MESSAGE)
            return;
        const auto packet = SocketIo::ParsePacket(engine->data);
        if (!packet || packet->type == SocketIo::PacketType::DISCONNECT)
            return socket->Close();
        // An event without an id is ignored, because the id is what ties an answer to its request.
        if (packet->type == SocketIo::PacketType::EVENT && packet->id)
            OnEvent(socket, packet->data.get_array(), *packet->id);
    }

    // Handles a request over a socket: the event's name is the path, its argument a JSON text with headers and body.
    void OnEvent(const SocketPtr& socket, const boost::json::array& event, int64_t id)
    {
        world.schedule.Run();
        Request request{.path = std::string(event[0].get_string()), .sender = socket->peer};
        try {
            // A missing argument, or one that isn't a text, counts as "{}": a request without
            // headers and body.
            auto payload = Json::Parse<Client::Payload>(event.size() > 1 && event[1].is_string()
                                                            ? std::string_view(event[1].get_string())
                                                            : std::string_view("{}"));
            request.headers = std::move(payload.headers);
            request.body = std::move(payload.body).value_or(nullptr);
        } catch (const Json::Error&) {
            // Unlike over HTTP, a payload that can't be read gets no error 400; the connection
            // ends.
            return socket->Close();
        }

        const Mishap mishap = DrawMishap(world.misfortune, request);
        const auto respond = [this, socket, id, mishap](const Server::Answer& answer) {
            // The packet ends with "[]". The arguments are written between the brackets.
            std::string frame = SocketIo::WriteAck(id, {});
            // For id 7, "437[]" is cut to "437[" and completed to "437[null,{...}]", or to
            // "437[{...},null]" with an error. The error comes first, and unlike over HTTP the
            // envelope isn't sent with it. Appending text spares parsing a large envelope again.
            frame.pop_back();
            frame += answer.error ? Json::WriteText(*answer.error) + ",null]" : "null," + answer.envelope + "]";
            world.sockets.Send(socket, std::move(frame), mishap);
        };
        if (mishap == Mishap::REFUSED)
            respond({.error = world.misfortune.Settings().error});
        else
            dispatcher.Handle(request, socket, respond);
    }

    void KeepTime()
    {
        world.schedule.Run();
        // The next wait counts from the end of the work, so ticks don't pile up when the actions
        // take longer than a step.
        timer.expires_after(SCHEDULE_STEP);
        timer.async_wait([this](const boost::system::error_code& error) {
            if (!error)
                KeepTime();
        });
    }

    void KeepSaving(double seconds)
    {
        world.file.Save();
        world.file.MergeLog();
        // Scheduled anew only after this save is done, so two saves never overlap. The schedule
        // runs it on the server's thread, between requests.
        world.schedule.After(seconds, [this, seconds] { KeepSaving(seconds); });
    }

    // Members are destroyed in reverse order, so the context has to come first: the timer and the
    // listener are built on it and must be gone before it. Likewise the world precedes the
    // dispatcher, which refers to it.
    boost::asio::io_context context{1};
    boost::asio::steady_timer timer;
    World world;
    Dispatcher dispatcher;
    std::unique_ptr<Listener> listener;
    // Has to be joined before this object is destroyed, or the program terminates. Stop does that.
    std::thread thread;
};

GameServer::GameServer(Settings settings) : settings(std::move(settings)) {}

GameServer::~GameServer()
{
    // The error text of the last save is dropped here. A caller who wants to know about it has to
    // call Stop first.
    Stop();
}

// Returns an error text, empty on success. Until everything has worked, the new state belongs to
// `starting` alone, so each early return discards it and leaves no server running.
std::string GameServer::Start()
{
    // The previous server has to release its port and its store file before the new one opens
    // them.
    Stop();
    auto starting = std::make_unique<Running>(settings);
    if (std::string failure = starting->world.file.Open(settings.storeFile); !failure.empty())
        return failure;
    try {
        starting->listener =
            std::make_unique<Listener>(starting->context,
                                       Listener::Settings{settings.address, settings.port, settings.certificateFile,
                                                          settings.keyFile, settings.publicAddress},
                                       starting->MakeHandler());
    } catch (const boost::system::system_error& error) {
        return fmt::format("can't listen on {}:{}: {}", settings.address, settings.port, error.code().message());
    } catch (const std::runtime_error& error) {
        return fmt::format("can't listen on {}: {}", settings.address, error.what());
    }
    // The port is read back from the listener, in case it differs from the one asked for. As it is
    // kept in the settings, a later Start asks for the same port again.
    settings.port = starting->listener->Port();
    const char* scheme = settings.certificateFile.empty() ? "http" : "https";
    const std::string host =
        settings.address.find(':') != std::string::npos ? "[" + settings.address + "]" : settings.address;
    address = settings.publicAddress.empty() ? fmt::format("{}://{}:{}", scheme, host, settings.port)
                                             : settings.publicAddress;
    try {
        // The content is published with the server's address, so this has to wait until the
        // listener's port is known.
        starting->world.content.Publish(
            settings.content ? *settings.content : Client::Gamedata::LoadContent(settings.contentFolder), address);
        if (!settings.downloadsFolder.empty())
            starting->world.content.PublishDownloads(settings.downloadsFolder);
    } catch (const Json::Error& error) {
        return error.what();
    } catch (const std::filesystem::filesystem_error& error) {
        return error.what();
    }

    // The listener is open by now, but its handlers run only once the context does, so no request
    // sees a half-filled world.
    if (std::string failure = starting->FillWorld(settings); !failure.empty())
        return failure;

    running = std::move(starting);
    // The first tick and the first save still run on the caller's thread. Both have to precede the
    // start of the thread, which would otherwise use the world at the same time.
    running->KeepTime();
    running->KeepSaving(settings.saveSeconds);
    // The thread gets a plain pointer, which stays valid because Stop joins the thread before it
    // resets `running`. The timer is set again and again, so run() doesn't return for lack of
    // work.
    running->thread = std::thread([running = running.get()] { running->context.run(); });
    return {};
}

// Returns why the last save failed, or an empty text. Must not be called on the server's own
// thread, for instance from an action given to Run, since a thread can't join itself.
std::string GameServer::Stop()
{
    if (!running)
        return {};
    running->context.stop();
    running->thread.join();
    // After the join nothing else uses the world, so it can be saved from this thread. The text is
    // copied before reset destroys the file it comes from.
    const std::string failure = running->world.file.Save() ? "" : running->world.file.Failure();
    running.reset();
    return failure;
}

// Blocks until the action is done, which is why the task may capture references to the caller's
// variables. Called from the server's own thread it would wait for itself forever. Without a
// running server the action is skipped, so callers keep their default results.
void GameServer::Run(const std::function<void()>& action) const
{
    if (!running)
        return;
    std::packaged_task<void()> task([&] {
        action();
        running->world.announcer.Announce();
    });
    boost::asio::post(running->context, std::move(task)).get(); // rethrows what the action has thrown
}

void GameServer::CatchUp()
{
    if (!running)
        return;
    // Work that finishes on the worker's thread posts its last step to the context, and that step
    // may lead to more. Hence the rounds go on until the worker is idle after one.
    do {
        boost::asio::post(running->context, [running = running.get()] { running->world.schedule.Run(); });
        Client::AwaitReadyWork(running->context);
    } while (!running->world.worker.IsIdle());
}

void GameServer::SetHostility(const Hostility& hostility)
{
    Run([&] { running->world.misfortune.Set(hostility); });
}

void GameServer::FailNext(const std::string& path, const Client::ResponseError& error, int times)
{
    Run([&] { running->dispatcher.FailNext(path, error, times); });
}

void GameServer::CutSockets()
{
    Run([&] { running->world.sockets.CutAll(); });
}

void GameServer::Push(const std::string& event, const Json::Value& payload)
{
    Run([&] {
        for (const auto& [id, account] : running->world.accounts.All())
            running->world.sockets.Push(id, event, payload);
    });
}

// Returns the new player's nickname, or an empty text if the token already has an account or no
// server is running.
std::string GameServer::AddVeteran(const std::string& guestToken, bool withPresents)
{
    std::string name;
    Run([&] {
        World& world = running->world;
        if (world.accounts.FindByIdentity("guest", guestToken))
            return;
        name = VETERAN_NAME;
        // If VETERAN_NAME and "Fern 2" are both taken, the player becomes "Fern 3".
        for (int number = 2; world.accounts.FindByNickname(name); ++number)
            name = fmt::format("Fern {}", number);
        Account& account = world.accounts.Create();
        SetUpNewPlayer(account, world.content.Gamedata());
        MakeVeteran(account, world.content.Gamedata());
        Model::User& user = account.user.Change();
        user.nickname = name;
        user.guest = true;
        // Only a digest is kept, so the token can't be read from the account.
        account.identities["guest"] = Accounts::Digest(guestToken);
        if (withPresents) {
            GiveSomeChests(account, world.content.Gamedata());
            SendSampleInvitation(world, account);
        }
    });
    return name;
}

// False if there is no such player or no running server. The account belongs to the server's
// thread, so `change` must not keep the reference.
bool GameServer::Edit(const std::string& player, const std::function<void(Account&)>& change)
{
    bool found = false;
    Run([&] {
        if (Account* account = running->world.accounts.ChangeByNickname(player)) {
            change(*account);
            found = true;
        }
    });
    return found;
}

bool GameServer::EditReplay(const std::string& player,
                            const std::function<void(Model::GetMatchReplayResponse&)>& change)
{
    Model::GetMatchReplayResponse* replay = nullptr;
    Edit(player, [&](Account& account) {
        if (!account.matches.empty())
            replay = running->world.replays.Change(account.ReplayId(account.matches.front().matchId));
        if (replay)
            change(*replay);
    });
    // Here the pointer only tells whether a replay was found. It must not be followed, since the
    // server's thread is at work again.
    return replay;
}

bool GameServer::EditGuild(const std::string& name, const std::function<void(GuildRecord&)>& change)
{
    bool found = false;
    Run([&] {
        // The loop doesn't stop at the first match: if several guilds share the name, each is
        // changed.
        for (const auto& [id, record] : running->world.guilds.All())
            if (record.guild.name == name) {
                change(*running->world.guilds.Change(id));
                found = true;
            }
    });
    return found;
}

void GameServer::EditChannels(const std::function<void(ChannelRecords&)>& change)
{
    Run([&] { change(running->world.channels); });
}

bool GameServer::AddToGuild(const std::string& player, const std::string& guildName, Model::GuildUserStatus status)
{
    Account* account = nullptr;
    EditGuild(guildName, [&](GuildRecord& record) {
        account = running->world.accounts.ChangeByNickname(player);
        if (!account)
            return;
        // Membership is recorded twice, in the guild's member list and in the account, and the two
        // have to agree.
        record.members[account->id].status = status;
        SetMembership(*account, &record.guild, status);
        // Moves the time of joining back by a week, so the player counts as a member of some
        // standing. It has to follow SetMembership to apply to the new membership.
        account->stat.Change().guildJoinAtSeconds -= SECONDS_IN_WEEK;
    });
    return account != nullptr;
}

std::vector<Verdict> GameServer::Verdicts() const
{
    std::vector<Verdict> verdicts;
    // Copies on the server's thread, so the caller can read the result while matches go on.
    Run([&] { verdicts = running->world.matches.verdicts; });
    return verdicts;
}

std::string GameServer::Publish(const Client::Gamedata::Content& content)
{
    try {
        // Run passes on what Publish throws on the server's thread, so a Json::Error can be caught
        // here and returned as text.
        Run([&] { running->world.content.Publish(content, address); });
        return {};
    } catch (const Json::Error& error) {
        return error.what();
    }
}

} // namespace Tzor::Server
