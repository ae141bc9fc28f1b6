import { isProjectGone } from '#features/projects/failures.ts';

/** For the end of a project: when an earlier answer got lost, there is nothing left to end. */
export async function unlessGone(end: Promise<unknown>): Promise<void> {
  try {
    await end;
  } catch (failure) {
    if (!isProjectGone(failure)) throw failure;
  }
}
