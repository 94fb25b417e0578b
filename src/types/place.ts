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
