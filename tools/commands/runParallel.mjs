import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { PassThrough } from 'node:stream';

const enoughForAll = 2 ** 30;
let printed = Promise.resolve();

/**
 * Runs a file with Node, and returns whether it succeeded. `args` begins with the file. Several programs can run in
 * parallel, but their output is printed one after the other.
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
  printed = printed.then(async () => {
    console.log(`\n— ${title}`);
    for await (const part of output) process.stdout.write(part);
  });
  const [code] = await once(running, 'close');
  return code === 0;
}

/** Resolves when the output of all programs has been printed. */
export const allPrinted = () => printed;
