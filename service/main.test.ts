import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';

test('ends in order, however often it is told to', async () => {
  const data = mkdtempSync(join(tmpdir(), 'vorlane-main-'));
  onTestFinished(() => rmSync(data, { recursive: true }));
  const flags = ['--import', 'tsx', 'service/main.ts', '--port', '0', '--data', data];
  const service = spawn(process.execPath, flags);
  onTestFinished(() => void service.kill('SIGKILL'));
  await once(service.stdout, 'data');
  const telling = setInterval(() => service.kill('SIGINT'), 1);
  onTestFinished(() => clearInterval(telling));
  expect(await once(service, 'exit')).toEqual([0, null]);
  expect(existsSync(join(data, 'service.json'))).toBe(false);
});
