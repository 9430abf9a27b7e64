// A game server of another maker, for one player. It keeps to the protocol, but not to the habits of server/: it gives
// searches ids of its own, pushes before it answers, and answers with nothing where nothing is asked for. A battle
// against the bot is the player's own affair, so it refuses all requests about its course, and without a status.
//
// Lives in the process of peer.js: game = require("game.js")(io, server, "gamedata.json").

const { createHash } = require("crypto");
const { readFileSync } = require("fs");

module.exports = (io, http, gamedataFile) => {
  const gamedata = readFileSync(gamedataFile, "utf8");
  const address = `http://localhost:${http.address().port}`;

  const game = {
    now: 0, // ms since 1970; the test moves it on
    opponent: "bot", // whom a search finds: "bot", "rival", or nobody if null
    searches: 0, // so far
    search: null, // the id of the one that goes on
    match: null, // the last one
    results: [], // the player's reports
  };

  const push = (event, payload) => io.emit(event, null, { payload });
  const refuse = (message, statusCode) => ({ error: { message, statusCode } });

  function logIn() {
    const { cards, towers } = JSON.parse(gamedata).pvpdecks.items[0];
    return {
      ts: game.now,
      headers: { token: "key" },
      user: { _id: "p1", nickname: "Wren" },
      stat: {},
      cards: { cards: [...new Set([...cards, ...towers])].map((id) => ({ id, level: 1 })) },
      deck: { selected_deck: 0, decks: [{ id: 0, cards, towers }] },
      gamedata: { version: "7", hash: createHash("md5").update(gamedata).digest("hex"), url: `${address}/data.json` },
    };
  }

  function search(deck) {
    const id = `search ${++game.searches}`;
    game.search = id;
    if (game.opponent) begin(deck);
    return { result: { m_req_id: id } };
  }

  function cancel({ m_req_id: id }) {
    if (id !== game.search) return refuse("no such search", 404);
    game.search = null;
  }

  // Both sides have the player's deck.
  function begin({ cards, tower: towers, specials }) {
    const isAgainstBot = game.opponent === "bot";
    game.match = { id: `match ${game.searches}`, isAgainstBot, plays: [] };
    push("matchFound", {
      match_id: game.match.id,
      match_async: isAgainstBot,
      game_mode: "TESTING_1", // takes half a minute
      seed: 1,
      playerData: { slot: 0, cards, towers, specials, requestId: game.search },
      opponent: { slot: 1, cards, towers, specials, nickname: "Rook" },
    });
    game.search = null;
  }

  function start() {
    if (game.match.isAgainstBot) return refuse("no such match");
    const message = { start_timestamp_ms: game.now };
    push("startGame", message);
    return { result: message };
  }

  // The rival does what the player does.
  function act({ command }) {
    if (game.match.isAgainstBot) return refuse("no such match");
    push("pvpAction", addPlay(command, 1));
    return { result: addPlay(command, 0) };
  }

  function addPlay(command, slot) {
    const { id, plays } = game.match;
    const last = plays.filter((play) => play.slot === slot).at(-1);
    const ids = { action_id: `${plays.length + 1}`, last_action_id: last?.action_id };
    plays.push({ ...command, ...ids, slot });
    return { match_id: id, ...ids, command: plays.at(-1) };
  }

  function complete(report) {
    game.results.push(report);
    return { result: { match_id: report.match_id } };
  }

  const answers = {
    "/user/guest": () => ({ result: { token: "guest" } }),
    "/user/login/guest": logIn,
    "/user/login/token": logIn,
    "/inventory": () => ({ result: {} }),
    "/settings": () => ({ result: {} }),
    "/match/request": search,
    "/match/cancel": cancel,
    "/match/ready": start,
    "/match/act": act,
    "/match/get-match-commands": () => ({ result: { use_card_commands: game.match.plays } }),
    "/match/complete": complete,
  };

  io.on("connection", (socket) =>
    socket.onAny((path, text, acknowledge) => {
      const reply = answers[path]?.(JSON.parse(text).body) ?? null;
      if (reply?.error) acknowledge(reply.error, null);
      else acknowledge(null, reply);
    }),
  );

  http.on("request", (request, response) => {
    if (request.url.startsWith("/socket.io/")) return;
    if (request.url === "/data.json") response.end(gamedata);
    else response.end(JSON.stringify(answers[request.url]?.() ?? {}));
  });
  return game;
};
