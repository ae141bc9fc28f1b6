/** Whether this browser plays a file, which only trying tells. */
export function canPlay(file: Blob): Promise<boolean> {
  const address = URL.createObjectURL(file);
  const player = new Audio(address);
  return new Promise<boolean>((resolve) => {
    player.onloadedmetadata = () => resolve(true);
    player.onerror = () => resolve(false);
  }).finally(() => URL.revokeObjectURL(address));
}
