/** Keeps where the running conference recording stands, if it is one. `immediate`: the page may go away. */
export function saveChannelCheckpoint(_immediate = false): void {
  throw new Error('Not there yet');
}
