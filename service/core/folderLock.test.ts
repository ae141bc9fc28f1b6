/*
 * Leaves a service.json with a live process id and a port that nobody listens on, then checks that
 * two racing starts can't both take the folder.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { type AddressInfo, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { expectUnlocked, lockFolder } from './folderLock.mjs';

test('gives the folder to only one of two services that start after a crash', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vorlane-owner-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  // The system picks a free port, which has no listener once the server is closed.
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  server.close();
  await once(server, 'close');
  // The process id of the crashed service belongs to another program now.
  writeFileSync(join(folder, 'service.json'), JSON.stringify({ pid: process.pid, port }));
  const start = async () => {
    await expectUnlocked(folder);
    lockFolder(folder, 0);
  };
  // Both checks begin before either start reaches lockFolder, because each start awaits first.
  // Either may win, hence the sorting.
  const starts = await Promise.allSettled([start(), start()]);
  expect(starts.map(({ status }) => status).toSorted()).toEqual(['fulfilled', 'rejected']);
});
