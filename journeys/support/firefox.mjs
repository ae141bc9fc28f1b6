#!/usr/bin/env node
// Starts Firefox for Playwright, with a virtual sound card. Its microphone repeats the raw samples of the file in
// $MICROPHONE.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { WebSocket, WebSocketServer } from 'ws';

const home = mkdtempSync(join(tmpdir(), 'vorlane-sound-'));
const address = join(home, 'card');
/**
 * The programs started with this environment, including Firefox, find the sound card through this
 * socket.
 */
const env = { ...process.env, PULSE_SERVER: `unix:${address}` };

/** Starts a virtual sound card. Its microphone records everything that is played on it. */
function startSoundCard() {
  const modules = [
    'module-null-sink',
    `module-native-protocol-unix auth-anonymous=1 socket=${address}`,
  ];
  // `-n` skips the default configuration, so only the modules below are loaded. The negative idle
  // time keeps the server running while nobody is connected.
  const settings = ['-n', '--daemonize=no', '--exit-idle-time=-1', '--use-pid-file=no'];
  const loaded = modules.map((module) => `--load=${module}`);
  const own = { ...env, HOME: home, XDG_RUNTIME_DIR: home };
  return spawn('pulseaudio', [...settings, ...loaded], { env: own, stdio: 'ignore' });
}

async function playIntoMicrophone() {
  const sound = readFileSync(process.env.MICROPHONE);
  // A second of sound is 48,000 samples of two bytes, or 96,000 bytes.
  const voice = ['--raw', '--rate=48000', '--channels=1', '--format=s16le'];
  const speaker = spawn('pacat', voice, { env, stdio: ['pipe', 'ignore', 'ignore'] });
  speaker.stdin.on('error', () => {});
  while (speaker.exitCode === null) {
    // `write` returns false when the buffer is full. Waiting for it to drain keeps the endless
    // repetition from filling the memory, and the exit ends the wait if the player stops.
    if (!speaker.stdin.write(sound))
      await Promise.race([once(speaker.stdin, 'drain'), once(speaker, 'exit')]);
  }
}

/**
 * Starts a proxy between Playwright and Firefox, and returns its address. Debian's Firefox doesn't know the command
 * that sets media features, so the proxy answers this command itself.
 */
async function startProxy(browserAddress) {
  const server = new WebSocketServer({ host: '127.0.0.1', port: 0 });
  server.on('connection', (tool, { url }) => {
    const browser = new WebSocket(new URL(url, browserAddress));
    // Listen for the opening right away. Messages that arrive earlier wait for this promise.
    const opened = once(browser, 'open');
    tool.on('message', async (data) => {
      const { id, method } = JSON.parse(data);
      await opened;
      // The answer repeats the command's id, by which the tool matches it to its request.
      if (method === 'emulation.setMediaFeaturesOverride')
        tool.send(JSON.stringify({ id, type: 'success', result: {} }));
      else browser.send(String(data));
    });
    browser.on('message', (data) => tool.send(String(data)));
    tool.on('close', () => browser.close());
    browser.on('close', () => tool.close());
  });
  await once(server, 'listening');
  return `ws://127.0.0.1:${server.address().port}`;
}

const soundCard = startSoundCard();
const isReady = () => spawn('pactl', ['info'], { env, stdio: 'ignore' });
// `pactl info` exits with 0 once the server answers. Until then, try again after 100 ms, because
// the player and Firefox need the socket.
while ((await once(isReady(), 'exit'))[0] !== 0)
  await new Promise((resolve) => setTimeout(resolve, 100));
void playIntoMicrophone();

const firefox = spawn('firefox-esr', process.argv.slice(2), {
  env,
  stdio: ['ignore', 'pipe', 'pipe'],
});
// A handler replaces Node's default of exiting at once, so the script lives on until Firefox has
// ended and the cleanup below has run.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'])
  process.on(signal, () => firefox.kill(signal));
for (const stream of ['stdout', 'stderr'])
  firefox[stream].on('data', async (data) => {
    const [, endpoint] = /listening on (ws:\/\/\S+)/.exec(data) ?? [];
    // Whoever reads this output connects to the address in it, so it must name the proxy, which is
    // already listening by then.
    process[stream].write(
      endpoint ? String(data).replace(endpoint, await startProxy(endpoint)) : data,
    );
  });
const [code] = await once(firefox, 'exit');
soundCard.kill();
rmSync(home, { recursive: true, force: true });
// The code is null if a signal ended Firefox, which counts as a failure here.
process.exit(code ?? 1);
