import { onMounted, onUnmounted, type Ref, ref } from 'vue'

/** Shows what the phone's camera sees, from when the calling component stands until it goes. */
export function useCamera(video: Ref<HTMLVideoElement | null>) {
  const state = ref<'opening' | 'open' | 'none'>('opening')
  let stream: MediaStream | undefined
  let over = false

  onMounted(async () => {
    try {
      stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } })
    } catch {
      state.value = 'none'
      return
    }
    if (over) return close()
    video.value!.srcObject = stream
    state.value = 'open'
  })
  onUnmounted(close)

  function close() {
    over = true
    stream?.getTracks().forEach(track => track.stop())
  }
  return state
}
