/**
 * Types only, with nothing at run time: a lookup in the virtual module can give undefined, and
 * each setting declared here for the build's environment is optional, so whoever reads one must
 * allow for its absence.
 */
declare module 'virtual:ways' {
  const ways: Record<string, string[] | undefined>
  export default ways
}

interface ImportMetaEnv {
  readonly VITE_REMOTE_API_BASE_URL?: string
  readonly VITE_LOCAL_API_BASE_URL?: string
  readonly VITE_FILES_BASE_URL?: string
  readonly VITE_ONLINE_SPEECH_URL?: string
  readonly VITE_CODE_PICTURE_URL?: string
  readonly VITE_HOME_CITY?: string
  readonly OPERATOR_COMPANY?: string
  readonly OPERATOR_CREDIT_CODE?: string
  readonly OPERATOR_LEGAL_PERSON?: string
  readonly OPERATOR_EMAIL?: string
  readonly VITE_WEB_HOSTS?: string
  readonly VITE_SHARE_IMAGE?: string
  readonly VITE_ENC_KEY?: string
  readonly VITE_MINI_PROGRAM_APP_ID?: string
}
