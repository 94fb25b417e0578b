/** A WebSocket as the phone gives it: a connection that can't be made and one that is lost are told apart. */
interface SocketEvents {
  onOpen?: () => void
  /** The connection couldn't be made; nothing else follows. */
  onFail?: () => void
  onMessage?: (data: string | ArrayBuffer) => void
  /** An open connection went wrong; its close follows. */
  onError?: (event: Event) => void
  onClose?: (end: { code: number; reason: string }) => void
}

export interface Socket {
  readonly isOpen: boolean
  /** False when the connection isn't open, so that nothing was sent. */
  send: (data: string | Uint8Array<ArrayBuffer>) => boolean
  /** Ends the connection, or the attempt to make one; none of its events comes any more. */
  close: (code?: number, reason?: string) => void
}

/** Throws when the address itself is wrong. */
export function openSocket(url: string, events: SocketEvents): Socket {
  const socket = new WebSocket(url)
  socket.binaryType = 'arraybuffer'
  let wasOpen = false

  socket.onopen = () => {
    wasOpen = true
    events.onOpen?.()
  }
  socket.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => events.onMessage?.(data)
  socket.onerror = event => { if (wasOpen) events.onError?.(event) }
  socket.onclose = ({ code, reason }) => {
    if (wasOpen) events.onClose?.({ code, reason })
    else events.onFail?.()
  }

  return {
    get isOpen() { return socket.readyState === WebSocket.OPEN },
    send(data) {
      if (socket.readyState !== WebSocket.OPEN) return false
      socket.send(data)
      return true
    },
    close(code = 1000, reason = '') {
      events = {}
      socket.close(code, reason)
    },
  }
}
