/** In bytes, about as much as some hours of sound. */
const small = 100_000_000;

/** Whether the device has enough storage for so many bytes. Large files must leave room for later recordings. */
export async function hasRoomFor(size: number): Promise<boolean> {
  if (size <= small) return true;
  const { quota = 0, usage = 0 } = await navigator.storage.estimate();
  return quota - usage > 10 * size;
}
