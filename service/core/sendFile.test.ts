/*
 * Checks that `sendFile` closes its file if the client is already gone, by comparing counts of
 * open file descriptors.
 */
import { once } from 'node:events';
import { fstatSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, onTestFinished, test } from 'vitest';
import { sendFile } from './sendFile.ts';

function isOpen(file: number) {
  try {
    return Boolean(fstatSync(file));
  } catch {
    return false;
  }
}

const openFiles = () => [...Array(1000).keys()].filter(isOpen).length;

test('leaves no file open when clients disconnect before the response begins', async () => {
  const server = createServer(async (request, response) => {
    request.socket.destroy();
    // Without this wait, `sendFile` could start while the response is still open.
    await once(response, 'close');
    await sendFile('package.json', 10, request, response);
  }).listen(0, '127.0.0.1');
  onTestFinished(() => void server.close());
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  const before = openFiles();
  const readers = 50;
  for (let reader = 0; reader < readers; reader += 1)
    await expect(fetch(`http://127.0.0.1:${port}`)).rejects.toThrow();
  // Files close asynchronously, so the count is polled. One leak per request would add 50, and the
  // limit is 25.
  await expect.poll(openFiles).toBeLessThan(before + readers / 2);
});
