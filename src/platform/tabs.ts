/**
 * Does the work unless another tab of the app is at work of that name. A phone has no tabs, and may know nothing of
 * this.
 */
export async function unlessElsewhere(name: string, work: () => Promise<unknown>) {
  const locks = globalThis.navigator?.locks as LockManager | undefined
  await (locks ? locks.request(name, { ifAvailable: true }, (free) => free && work()) : work())
}
