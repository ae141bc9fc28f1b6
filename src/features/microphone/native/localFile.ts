import { createSerialQueue } from '#base/createSerialQueue.ts';
import { toBase64 } from '#hosts/base64.ts';
import { getMobilePlugin } from '#hosts/mobile.ts';

/** A file on the phone that grows during a recording or a download. */
export interface LocalRecordingFile {
  append(chunk: Blob): Promise<void>;
  /** Returns the path of the finished file, or undefined if the file couldn't be written. */
  finalize(): Promise<string | undefined>;
  discard(): Promise<void>;
}

/** Creates a file in the mobile application. Returns undefined in other hosts. */
export function createNativeLocalRecordingFile(
  filename: string,
  mimeType: string,
): LocalRecordingFile | undefined {
  const plugin = getMobilePlugin('RecordingLocalFile', [
    'begin',
    'append',
    'finalizeRecording',
    'discard',
  ]);
  if (!plugin) return undefined;

  const begun = plugin.begin({ filename, mimeType }).then(
    ({ id }) => id,
    () => undefined,
  );
  const steps = createSerialQueue();
  /** Chunks must be written in order, and a failed chunk must not stop the next one. */
  const inTurn = <Result>(step: (id?: string) => Promise<Result>): Promise<Result> =>
    steps.inTurn(async () => step(await begun));

  let finished: Promise<string | undefined> | undefined;
  return {
    append: (chunk) =>
      inTurn(async (id) => {
        if (!id) throw new Error('local recording unavailable');
        const data = toBase64(new Uint8Array(await chunk.arrayBuffer()));
        const { ok } = await plugin.append({ id, data });
        if (!ok) throw new Error('local recording append failed');
      }),
    finalize: () =>
      (finished ??= inTurn(async (id) =>
        id ? (await plugin.finalizeRecording({ id })).path : undefined,
      ).catch(() => undefined)),
    discard: () =>
      inTurn(async (id) => {
        if (id) await plugin.discard({ id });
      }).catch(() => undefined),
  };
}
