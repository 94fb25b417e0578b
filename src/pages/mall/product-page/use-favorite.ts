import { ref } from 'vue'
import { useAction } from '@/composables/action'
import { apiEndpoints } from '@/shared/endpoints'
import type { Id } from '@/types/id'
import { apiPost } from '@/utils/api'
import { authStore } from '@/utils/identity/auth'
import { askForLogin } from '@/utils/identity/login-step'
import { eitherSucceeded } from '@/utils/reply'

/** The heart changes at the tap, and back when the town doesn't agree. No call tells how it stood before. */
export function useFavorite(target_id: Id) {
  const isFavorited = ref(false)
  const { run: toggleFavorite } = useAction({
    async run() {
      if (!authStore.isMemberLoggedIn()) return void askForLogin()
      isFavorited.value = !isFavorited.value
      return apiPost(apiEndpoints.merchantInteraction, { target_id, target_type: 'product', action: isFavorited.value ? 'like' : 'unlike' })
    },
    isSuccess: eitherSucceeded,
    success: () => isFavorited.value ? '已收藏' : '已取消收藏',
    onFailure: () => { isFavorited.value = !isFavorited.value },
  })
  return { isFavorited, toggleFavorite }
}
