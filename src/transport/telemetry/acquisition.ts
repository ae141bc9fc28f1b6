import { buildConfig } from '#base/buildConfig.ts';
import { randomUuid } from '#base/random.ts';
import { storedText } from '#base/stored.ts';
import { bareClient } from '#transport/calls/clients.ts';
import { clipText } from './userAgent.ts';

type AcquisitionEvent = 'install_succeeded' | 'first_open';

const stored = (name: string) => storedText(`vl_acquisition_${name}`);

/**
 * Returns an id that stays the same for this install. Throws if it can't be stored, because every start would then
 * count as an install.
 */
function keptId(name: string): string {
  const entry = stored(name);
  const id = entry.read() || randomUuid();
  entry.write(id);
  if (entry.read() !== id) throw new Error('Local storage could not store an id');
  return id;
}

/** Returns where the install came from, as named in the URL of this start or of an earlier one. */
function readAcquisitionSource(): string {
  const query = new URLSearchParams(location.search);
  const named = ['utm_source', 'vl_source', 'referral_source'].map((name) => query.get(name));
  const source = clipText(named.find(Boolean) ?? '', 64);
  if (source) stored('source').write(source);
  return stored('source').read() || 'organic';
}

const platforms: readonly [name: string, userAgent: RegExp][] = [
  ['ios', /iphone|ipad|ipod/i],
  ['android', /android/i],
  ['windows', /windows/i],
  ['macos', /macintosh|mac os x/i],
  ['linux', /linux/i],
];

export function acquisitionPlatform(): string {
  if (buildConfig.target === 'browser') return 'web';
  return platforms.find(([, userAgent]) => userAgent.test(navigator.userAgent))?.[0] ?? 'other';
}

/** Sends an event only once for each install. A failed attempt is repeated with the same event id. */
export async function sendAcquisitionEventOnce(
  event: AcquisitionEvent,
  installId: string,
  source: string,
): Promise<void> {
  const sent = stored(`${event}_sent`);
  if (sent.read() === '1') return;
  await bareClient.post('/analytics/acquisition-events', {
    event_id: keptId(`${event}_event_id`),
    event_type: event,
    install_id: installId,
    platform: acquisitionPlatform(),
    source,
    app_version: buildConfig.appVersion,
    occurred_at: new Date().toISOString(),
  });
  sent.write('1');
}

/** Reports once to the service where this install came from. Never throws. */
export async function runAcquisition(): Promise<void> {
  if (buildConfig.target !== 'shell') return;
  try {
    const installId = keptId('install_id');
    const source = readAcquisitionSource();
    await sendAcquisitionEventOnce('install_succeeded', installId, source);
    await sendAcquisitionEventOnce('first_open', installId, source);
  } catch {
    // Ignore the error: the next start of the application tries again.
  }
}
