/** What a shop can tick in its search profile: merchants read these words, and residents find the shop by them. */
export const facilities = {
  pet_friendly: '可带宠物',
  private_room: '有包间',
  reservation_needed: '需要预约',
  delivery_available: '可配送',
  wheelchair_accessible: '无障碍设施',
  has_wifi: '免费WiFi',
  free_parking: '免费停车',
  has_charging_station: '充电桩',
  outdoor_seating: '户外座位',
  photo_friendly: '适合拍照',
  live_music: '现场音乐',
}
export type Facility = keyof typeof facilities
