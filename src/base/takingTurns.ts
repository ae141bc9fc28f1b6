/** Work on what all windows share: one of them does it at a time, and the next finds it done. */
export async function takingTurns<Result>(
  name: string,
  work: () => Promise<Result>,
): Promise<Result> {
  let turn: Promise<Result> | undefined;
  const begin = () => (turn = work());
  await navigator.locks?.request(`vorlane.${name}`, begin).catch(() => {});
  // A browser that forbids storage gives no turns. Nothing is shared there, either.
  return turn ?? work();
}
