import { exportDrawing, newCanvas, startDrawing } from '@/platform/canvas'
import type { Id } from '@/types/id'
import { drawQrCode, POSTER_WIDTH, write } from '@/utils/poster'

const CODE = 224

/** The code by which customers join, as a picture to print: its lines above, the code as large as it can be. */
export async function drawJoinCode(link: string, shopId: Id): Promise<string> {
  const canvas = newCanvas(POSTER_WIDTH, POSTER_WIDTH)
  const pen = startDrawing(canvas, POSTER_WIDTH, POSTER_WIDTH)
  pen.fillStyle = '#0a0a1f'
  pen.fillRect(0, 0, POSTER_WIDTH, POSTER_WIDTH)
  write(pen, '扫码加入会员', 26, 14, '#00F0FF')
  write(pen, `商户ID: ${shopId}`, 48, 12, '#FFFFFF')
  await drawQrCode(pen, link, (POSTER_WIDTH - CODE) / 2, 62, CODE)
  return URL.createObjectURL(await exportDrawing(canvas))
}
