// The other end of the Socket.IO client's tests. Prints its port, runs each line
// of its input as a statement, and prints "done" after it. Ends when its input
// does.

const { Server } = require("socket.io");
const server = require("http").createServer();
const io = new Server(server, { allowEIO3: true, maxHttpBufferSize: 1e8, ...JSON.parse(process.argv[2]) });

let socket = null; // the newest connection
let frames = null; // its WebSocket, for what the library itself wouldn't send
const received = [];

io.on("connection", (connection) => {
  socket = connection;
  frames = connection.conn.transport.socket;
  socket.on("echo", (...values) => values.pop()(...values));
  socket.onAny((name, ...values) => received.push([name, ...values.filter((value) => typeof value !== "function")]));
});

const print = (value) => console.log(JSON.stringify(value));
server.listen(Number(process.argv[3]), "127.0.0.1", () => print(server.address().port));

require("readline")
  .createInterface({ input: process.stdin })
  .on("line", (line) => {
    eval(line);
    print("done");
  })
  .on("close", () => process.exit());
