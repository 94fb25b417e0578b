/** The profiles that are stored with each identity, as the login pages store them, with the fields that the app reads. */
export interface MemberInfo {
  /** One of these three holds it: `profileId` reads it. */
  id?: number
  mid?: number
  member_id?: number
  nickname?: string
  avatar?: string
  headimg?: string
  phone?: string
  mobile?: string
  openid?: string
  /** The shop whose merchant they are. */
  business_id?: number
  is_guest?: boolean
}

export interface MerchantInfo {
  id?: number
  business_id?: number
  bid?: number
  name?: string
  business_name?: string
  business_type?: number
  logo?: string
  phone?: string
  contact_phone?: string
  city_code?: string
  district_code?: string
}

interface Achieved { avatar?: string; business_count?: number; pending_count?: number; balance?: number; total_profit?: number }

export interface PartnerInfo extends Achieved {
  id?: number
  name?: string
  company_name?: string
  phone?: string
  contact_phone?: string
  city_name?: string
  level?: number
  member_count?: number
  onboarding_count?: number
  employee_count?: number
}
/** An employee of a partner. `profit_rate` is their share of the partner's half, 0.3 for 30 %. */
export interface EmployeeInfo extends Achieved {
  id?: number
  name?: string
  phone?: string
  position?: string
  employee_no?: string
  partner_id?: number
  partner_name?: string
  partner_company_name?: string
  partner_level?: number
  partner_city_name?: string
  partner_district_code?: string
  district_code?: string
  profit_rate?: number
  total_onboarding?: number
}
/** Somebody who works for a shop. */
export interface StaffInfo { id?: number; name?: string; phone?: string; business_id?: number; business_name?: string }

export interface IdentityProfiles {
  member: MemberInfo
  merchant: MerchantInfo
  partner: PartnerInfo
  employee: EmployeeInfo
  staff: StaffInfo
}

export type IdentityKind = keyof IdentityProfiles
