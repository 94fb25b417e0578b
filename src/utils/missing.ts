/** The words for the first field that is empty, in the order of `needed`. */
export const firstMissing = <Form extends object>(form: Form, needed: { [Field in keyof Form]?: string }): string | undefined =>
  Object.entries(needed).find(([field]) => !form[field as keyof Form])?.[1] as string | undefined
