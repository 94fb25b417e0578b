/** A record keeps its id when it was loaded again since. */
export const isSame = (record: unknown) => {
  const { id } = Object(record) as { id?: unknown }
  return (other: unknown) => other === record || id !== undefined && (Object(other) as { id?: unknown }).id === id
}
