import { withSoftTimeout } from '#base/withSoftTimeout.ts';

/** The outcome of the work, or a failure with the message when the host takes longer than that. */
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
