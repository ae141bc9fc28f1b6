import { once } from 'node:events';
import { Worker } from 'node:worker_threads';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { HttpError } from '../../core/httpError.ts';
import type { Paper } from './writePaper.ts';

interface Answer {
  file?: Uint8Array;
  failure?: { status?: number; code: string; message: string };
}

let thread: Worker | undefined;
const { inTurn } = createSerialQueue();

function startThread() {
  const started = new Worker(new URL('./paperThread.mjs', import.meta.url), { execArgv: [] });
  started.on('exit', () => (thread = undefined)).unref();
  return started;
}

async function writeNext(paper: Paper) {
  thread ??= startThread();
  thread.postMessage(paper);
  const [{ file, failure }] = (await once(thread, 'message')) as [Answer];
  if (file) return file;
  const { status, code, message } = failure!;
  throw status ? new HttpError(status, code, message) : new Error(message);
}

/**
 * Writes files in a worker thread, one after the other. A long file takes seconds, and would block other requests in
 * the main thread.
 */
export const writePaperApart = (paper: Paper): Promise<Uint8Array> =>
  inTurn(() => writeNext(paper));
