/** In bytes, some hours of sound. */
const small = 100_000_000;

/** Whether the device can keep so many bytes more. Large ones must leave plenty of room for what is recorded meanwhile. */
export async function hasRoomFor(size: number): Promise<boolean> {
  if (size <= small) return true;
  const { quota = 0, usage = 0 } = await navigator.storage.estimate();
  return quota - usage > 10 * size;
}
