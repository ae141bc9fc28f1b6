import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { PassThrough } from 'node:stream';

const enoughForAll = 2 ** 30;
let told = Promise.resolve();

/**
 * Lets Node run a file, the first of `args`, beside those that run already, and tells whether it succeeded. What they print
 * appears as if each had waited for the one before it.
 */
export async function runParallel(title, args, env = {}) {
  const colors = process.stdout.isTTY ? { FORCE_COLOR: '1' } : {};
  const settings = {
    stdio: ['inherit', 'pipe', 'pipe'],
    env: { ...process.env, ...colors, ...env },
  };
  const running = spawn(process.execPath, args, settings);
  const output = new PassThrough({ highWaterMark: enoughForAll });
  running.stdout.pipe(output, { end: false });
  running.stderr.pipe(output, { end: false });
  running.on('close', () => output.end());
  told = told.then(async () => {
    console.log(`\n— ${title}`);
    for await (const part of output) process.stdout.write(part);
  });
  const [code] = await once(running, 'close');
  return code === 0;
}

/** Settles when all that was started before has been shown. */
export const allTold = () => told;
