/*
 * Groups files by hash, asks in batches which contents the cloud lacks, and uploads those that get
 * a ticket. The set of missing hashes starts full and shrinks as contents prove present or arrive.
 * An upload that returns a failure leaves its hash in the set, while a rejected call rejects the
 * whole run.
 */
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

/** Sends each content once, wherever it stands. Gives the hashes of those that have not arrived. */
export async function sendContents(
  files: readonly Upload['file'][],
  { prepare, send, atOnce, onProgress }: Sending,
): Promise<Set<string>> {
  const contents = new Map<string, Upload['file']>();
  for (const file of files) if (!contents.has(file.sha256)) contents.set(file.sha256, file);
  const missing = new Set(contents.keys());
  const inTurn = atMost(atOnce);
  let done = 0;

  // 450 contents make requests of 200, 200 and 50. Each batch finishes its uploads before the next
  // one asks for tickets.
  for (const run of inParts([...contents.values()], contentsPerRequest)) {
    const items = run.map(({ sha256, sizeBytes }) => ({ sha256, size_bytes: sizeBytes }));
    const { tickets, present_sha256: present } = await prepare(items);
    for (const sha256 of present) missing.delete(sha256);
    onProgress((done += present.length), contents.size);
    await Promise.all(
      tickets.map(async (ticket) => {
        const file = contents.get(ticket.sha256);
        if (!file) return;
        const { ok } = await inTurn(() => send(file, ticket));
        if (ok) missing.delete(file.sha256);
        // Failed uploads count as done too, so progress can reach the total while hashes are still
        // missing.
        onProgress((done += 1), contents.size);
      }),
    );
  }
  return missing;
}
