/** Whether this browser can play a file. The browser has to load the file to find out. */
export function canPlay(file: Blob): Promise<boolean> {
  const address = URL.createObjectURL(file);
  const player = new Audio(address);
  return new Promise<boolean>((resolve) => {
    player.onloadedmetadata = () => resolve(true);
    player.onerror = () => resolve(false);
  }).finally(() => URL.revokeObjectURL(address));
}
