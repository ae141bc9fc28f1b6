/** In bytes. Smaller files are stored without checking the free space. */
const small = 100_000_000;

/** Whether the device has room for a file of `size` bytes and for later recordings. */
export async function hasRoomFor(size: number): Promise<boolean> {
  if (size <= small) return true;
  const { quota = 0, usage = 0 } = await navigator.storage.estimate();
  return quota - usage > 10 * size;
}
