/**
 * Keeps the app's own files on the phone, so that it opens without a line. The build puts its start page and the list of its files before this one.
 * The newest build that is whole on the phone starts, whatever the town serves meanwhile.
 * What the town's people do is never kept: without a line the pages say so.
 */
/* global START_PAGE, FILES */

const KEPT = 'app'
/** A slow line gives way to what the user asks for. */
const AT_ONCE = 3
/** A line that says nothing is as good as none. */
const PATIENCE = 4000

addEventListener('install', event => event.waitUntil(keepBuild()))
// A still newer build may be on its way: it drops the earlier ones when its turn comes.
addEventListener('activate', event => { if (!registration.installing && !registration.waiting) event.waitUntil(dropEarlier()) })

addEventListener('fetch', event => {
  const { mode, url, headers } = event.request
  const { origin, pathname } = new URL(url)
  // A sound is asked for in pieces.
  if (origin !== location.origin || headers.has('Range')) return
  if (mode === 'navigate' && pathname === '/') event.respondWith(start(event.request))
  // A file of the build never changes; a picture may be new with the next one.
  else if (pathname.startsWith('/assets/')) event.respondWith(keptFirst(pathname))
  else if (pathname.startsWith('/static/')) event.respondWith(townFirst(pathname))
})

async function keepBuild() {
  const kept = await caches.open(KEPT)
  const missing = [...FILES]
  await Promise.all(Array.from({ length: AT_ONCE }, async () => {
    for (let file = missing.shift(); file; file = missing.shift()) if (!await kept.match(file)) await kept.add(file)
  }))
  await keepStartPage(kept)
}

/** Not before all that it needs is there. */
const keepStartPage = kept => kept.put('/', new Response(START_PAGE, { headers: { 'Content-Type': 'text/html; charset=utf-8' } }))

/** Runs when no open page belongs to an earlier build any more. */
async function dropEarlier() {
  const kept = await caches.open(KEPT)
  await keepStartPage(kept)
  for (const request of await kept.keys()) {
    const { pathname } = new URL(request.url)
    if (pathname.startsWith('/assets/') && !FILES.includes(pathname)) await kept.delete(request)
  }
}

async function start(request) {
  return await caches.match('/') ?? fetch(request)
}

async function keptFirst(path) {
  return await caches.match(path) ?? fetchAndKeep(path)
}

async function townFirst(path) {
  const asked = fetchAndKeep(path)
  const kept = await caches.match(path)
  if (!kept) return asked
  const silence = new Promise(resolve => setTimeout(resolve, PATIENCE, kept))
  // A proxy may answer in the town's place.
  return Promise.race([asked.then(reply => reply.ok ? reply : kept, () => kept), silence])
}

async function fetchAndKeep(path) {
  const reply = await fetch(path)
  const copy = reply.clone()
  if (reply.status === 200) void caches.open(KEPT).then(kept => kept.put(path, copy))
  return reply
}
