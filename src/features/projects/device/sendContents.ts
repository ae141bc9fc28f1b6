import { atMost } from '#base/atMost.ts';
import { inParts } from '#base/inParts.ts';
import type { snapshotApi } from '../api.ts';
import type { SnapshotContent } from '../snapshotCalls.ts';
import type { Upload } from './compareSnapshot.ts';
import type { SyncBridge } from './syncBridge.ts';

type Preparation = Awaited<ReturnType<typeof snapshotApi.prepareSnapshotUpload>>;

interface Sending {
  /** Asks where to send what the cloud does not have yet. */
  prepare: (contents: SnapshotContent[]) => Promise<Preparation>;
  send: (
    file: Upload['file'],
    ticket: Preparation['tickets'][number],
  ) => ReturnType<SyncBridge['upload']>;
  atOnce: number;
  onProgress: (done: number, total: number) => void;
}

const contentsPerRequest = 200;
const notSent = new Error('上传失败');

/** Sends each content once, wherever it stands. Gives the hashes of those that have not arrived, with the causes. */
export async function sendContents(
  files: readonly Upload['file'][],
  { prepare, send, atOnce, onProgress }: Sending,
): Promise<Map<string, unknown>> {
  const contents = new Map<string, Upload['file']>();
  for (const file of files) if (!contents.has(file.sha256)) contents.set(file.sha256, file);
  const missing = new Map<string, unknown>([...contents.keys()].map((sha256) => [sha256, notSent]));
  const inTurn = atMost(atOnce);
  let done = 0;

  for (const run of inParts([...contents.values()], contentsPerRequest)) {
    const items = run.map(({ sha256, sizeBytes }) => ({ sha256, size_bytes: sizeBytes }));
    const { tickets, present_sha256: present } = await prepare(items);
    for (const sha256 of present) missing.delete(sha256);
    onProgress((done += present.length), contents.size);
    await Promise.all(
      tickets.map(async (ticket) => {
        const file = contents.get(ticket.sha256);
        if (!file) return;
        const outcome = await inTurn(() => send(file, ticket));
        if (outcome.ok) missing.delete(file.sha256);
        else missing.set(file.sha256, outcome);
        onProgress((done += 1), contents.size);
      }),
    );
  }
  return missing;
}
