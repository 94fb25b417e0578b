/** Native plug-ins by name. The browser has none; a shell around the app, or a test, registers them. */
const modules = new Map<string, unknown>()

export function registerNativeModule(name: string, module: unknown) {
  modules.set(name, module)
}

export function nativeModule<T>(name: string): T | undefined {
  return modules.get(name) as T | undefined
}
