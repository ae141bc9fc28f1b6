/*
 * Checks how the service ends and starts: once as a real child process that gets signals, and once
 * within the test, on a port that is already in use.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, rmSync } from 'node:fs';
import { type AddressInfo, createServer } from 'node:net';
import { networkInterfaces, tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { PortInUse } from './core/portCheck.ts';
import { startService } from './service.ts';

// Windows has no signal that asks a process to end.
test.skipIf(process.platform === 'win32')(
  'shuts down properly when it gets the signal twice',
  async () => {
    const data = mkdtempSync(join(tmpdir(), 'vorlane-main-'));
    onTestFinished(() => rmSync(data, { recursive: true }));
    const flags = ['--import', 'tsx', 'service/main.ts', '--data', data, '0'];
    const service = spawn(process.execPath, flags);
    onTestFinished(() => void service.kill('SIGKILL'));
    // `main.ts` prints its greeting after it has registered its signal handlers. A signal sent
    // before that would end the process at once.
    await once(service.stdout, 'data');
    const exit = once(service, 'exit');
    service.kill('SIGINT');
    service.kill('SIGINT');
    // Exit code 0 and no signal name show that the process ended by itself after closing, and
    // wasn't killed by SIGINT.
    expect(await exit).toEqual([0, null]);
    expect(existsSync(join(data, 'service.json'))).toBe(false);
  },
);

const hasIpv6 = Object.values(networkInterfaces()).some((addresses) =>
  addresses?.some(({ address }) => address === '::1'),
);

test.skipIf(!hasIpv6)('refuses a port on which browsers may reach another program', async () => {
  const data = mkdtempSync(join(tmpdir(), 'vorlane-main-'));
  onTestFinished(() => rmSync(data, { recursive: true }));
  // The other program listens only on the IPv6 address, so the same port may still be free on
  // IPv4. The service must refuse it nevertheless, because `localhost` can lead to either address.
  const other = createServer().listen(0, '::1');
  onTestFinished(() => void other.close());
  await once(other, 'listening');
  const { port } = other.address() as AddressInfo;
  await expect(startService({ data, port })).rejects.toThrow(PortInUse);
});
