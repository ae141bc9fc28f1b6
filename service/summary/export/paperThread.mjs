// Runs in a worker thread, and writes one file after the other.
import { parentPort } from 'node:worker_threads';
import { register } from 'tsx/esm/api';

register();
const { writePaper } = await import('./writePaper.ts');

parentPort.on('message', async (wanted) => {
  parentPort.postMessage(
    await writePaper(wanted).then(
      (file) => ({ file }),
      ({ status, code, message }) => ({ failure: { status, code, message } }),
    ),
  );
});
