/** Tells everybody who asks that the town is being updated. It runs in a thread of its own, and in plain JavaScript, so that it stands ready at once. */
import { createServer } from 'node:http'
import { parentPort, workerData } from 'node:worker_threads'

const { port, host, callPaths, callHeaders } = workerData
const told = '城市正在更新，请稍候'
// It looks for the town by itself: a reload at the wrong moment would leave people with the browser's own error.
const page = `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><meta name="color-scheme" content="light dark">
<title>${told}</title><body style="display:grid;place-items:center;min-height:90vh;font:18px system-ui"><p>${told}</p>
<script>setInterval(async () => { if ((await fetch(location)).status < 500) location.reload() }, 3000)</script>`
const reply = JSON.stringify({ status: 0, code: 503, msg: told, message: told })

const server = createServer(({ method, url }, response) => {
  const isCall = callPaths.some(path => url.startsWith(`${path}/`))
  response.writeHead(method === 'OPTIONS' ? 204 : 503, {
    'Content-Type': isCall ? 'application/json' : 'text/html; charset=utf-8', 'Retry-After': 3, Connection: 'close',
    // The app may come from another address.
    'Access-Control-Allow-Origin': '*', 'Access-Control-Allow-Headers': callHeaders.join(),
  })
  response.end(isCall ? reply : page)
})
// An error, such as a port that is taken, ends the thread and is told where it was started.
server.listen(port, host, () => parentPort.postMessage('listening'))
parentPort.once('message', () => {
  server.close(() => parentPort.close())
  // The port is free now, a while before this thread has ended.
  parentPort.postMessage('free')
  server.closeAllConnections()
})
