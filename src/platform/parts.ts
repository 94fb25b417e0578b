/** How the parts of the app that are fetched when they are needed come to the phone: the build calls this for each `import()`. */

/** The files that have come or are on their way. What the app started with needs no second look. */
const known = new Map<string, Promise<unknown> | undefined>(
  [...document.querySelectorAll<HTMLLinkElement | HTMLScriptElement>('link[href], script[src]')].map(element => ['href' in element ? element.href : element.src, undefined]),
)

/**
 * Safari never asks again for a module that it has missed once, until the app is loaded anew.
 * So all files of a part come first, and its module is asked for when nothing can be missed any more.
 */
export async function importWhole<Part>(importPart: () => Promise<Part>, files: string[] = []): Promise<Part> {
  await Promise.all(files.map(file => {
    const { href } = new URL(`/${file}`, location.href)
    if (!known.has(href)) known.set(href, (file.endsWith('.css') ? addStyle(href) : fetchWhole(href)).catch(error => {
      known.delete(href)
      throw error
    }))
    return known.get(href)
  }))
  return importPart()
}

async function fetchWhole(href: string) {
  const reply = await fetch(href)
  if (!reply.ok) throw new Error(`${reply.status} ${href}`)
  await reply.blob()
}

function addStyle(href: string) {
  const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href })
  return new Promise((resolve, reject) => {
    link.onload = resolve
    link.onerror = () => {
      link.remove()
      reject(new Error(`no style ${href}`))
    }
    document.head.append(link)
  })
}
