/** The profiles that are stored with each identity, with the fields that the app reads. */
export interface MemberInfo {
  id?: number
  mid?: number
  nickname?: string
  avatar?: string
  headimg?: string
  phone?: string
  mobile?: string
  openid?: string
  /** The shop whose merchant he is. */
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
}

export interface PartnerInfo { id?: number; name?: string; phone?: string; city?: string }
export interface EmployeeInfo { id?: number; name?: string; phone?: string; partner_id?: number }

export interface StaffRecord { id: number; name: string; phone?: string; business_id?: number; business_name?: string; staff_code?: string }
export interface StaffInfo { staff?: StaffRecord }

export interface IdentityProfiles {
  member: MemberInfo
  merchant: MerchantInfo
  partner: PartnerInfo
  employee: EmployeeInfo
  staff: StaffInfo
}

export type IdentityKind = keyof IdentityProfiles
