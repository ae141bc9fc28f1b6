import { isProjectGone } from '#features/projects/failures.ts';

/** For what ends or takes away something: when an earlier answer got lost, nothing of it is left. */
export async function unlessGone(end: Promise<unknown>): Promise<void> {
  try {
    await end;
  } catch (failure) {
    if (!isProjectGone(failure)) throw failure;
  }
}
