/**
 * Does the work unless another tab of the app is doing work of the same name. A phone has no tabs, and may have no
 * locks either.
 */
export async function unlessElsewhere(name: string, work: () => Promise<unknown>) {
  const locks = globalThis.navigator?.locks as LockManager | undefined
  await (locks ? locks.request(name, { ifAvailable: true }, (free) => free && work()) : work())
}
