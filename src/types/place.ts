export interface Position { latitude: number; longitude: number }

export interface Region {
  province: string
  province_code: string
  city: string
  city_code: string
  district: string
  district_code: string
  name: string
  region_code: string
  full_name: string
  latitude?: number
  longitude?: number
}

/** Where a shop is, as its forms send it; a typed address has no position and no district. */
export interface ShopPlace extends Position { address: string; district_code: string; city_code: string }
