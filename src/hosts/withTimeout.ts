import { withSoftTimeout } from '#base/withSoftTimeout.ts';

/** Returns the result of the work. Throws an error with the message if the work takes too long. */
export async function withTimeout<Result>(
  work: Promise<Result>,
  milliseconds: number,
  message: string,
): Promise<Result> {
  const ended = await withSoftTimeout(
    work.then((result) => ({ result })),
    milliseconds,
  );
  if (!ended) throw new Error(message);
  return ended.result;
}
