import type { Page } from '@playwright/test';
import { expect, type JourneyService } from './service.ts';
import { secondsHeard, toneCount } from './tones.ts';

/** After each failure a device waits longer before it tries again, and a busy machine takes its time. */
const longestWayMs = 90_000;

/** What a recording is called, before and after it is summed up. */
export const recordedTitle = /^(Recording · \d\d:\d\d|This is a sample conversation(?!\.))/;

/** The answer of the service once the sound of a recording is in its moment. */
export const soundArrives = (page: Page) =>
  page.waitForResponse(/\/moments\/\d+\/sources$/, { timeout: longestWayMs });

/** Records as a user does, in one window. */
export class RecordingUser {
  readonly #home;

  constructor(private readonly page: Page) {
    this.#home = page.getByRole('main');
  }

  get startButton() {
    return this.#home.getByRole('button', { name: 'Start recording' });
  }

  get stopButton() {
    return this.#home.getByRole('button', { name: 'Stop recording' });
  }

  pause = () => this.#home.getByRole('button', { name: 'Pause recording' }).click();
  resume = () => this.#home.getByRole('button', { name: 'Continue recording' }).click();

  /** Begins the first recording in a browser, which asks for the microphone. */
  async start() {
    await this.press();
    await this.page.getByRole('button', { name: 'Continue to recording' }).click();
  }

  /** Begins a recording where the microphone is allowed already. */
  async press() {
    // A finished recording asks for names, whatever its user is doing.
    const question = this.page.getByRole('dialog', { name: 'Who spoke?' });
    const cancel = question.getByRole('button', { name: 'Cancel' });
    // It goes by itself when its user opens the recording, whose own page asks.
    await this.page.addLocatorHandler(question, () =>
      cancel.click({ timeout: 5000 }).catch(() => {}),
    );
    await this.startButton.click();
  }

  /** How long the recording is, in seconds. */
  async length() {
    const [minutes, seconds] = (await this.#home.getByRole('timer').textContent())!.split(':');
    return Number(minutes) * 60 + Number(seconds);
  }

  /** Waits until the service has heard something. */
  async beHeard() {
    await expect(this.#home.getByText(/sample/).first()).toBeVisible({ timeout: 30_000 });
  }

  /** Waits until the recording is that long. */
  async reach(seconds: number) {
    await expect.poll(() => this.length(), { timeout: 60_000 }).toBeGreaterThanOrEqual(seconds);
  }

  /** Ends the recording, and waits until its moment has it. */
  async stop() {
    const arrival = soundArrives(this.page);
    await this.stopButton.click();
    expect((await arrival).ok()).toBe(true);
  }
}

/** Signs in, and records in a browser that asks for the microphone until the recording is that long. */
export async function record(page: Page, service: JourneyService, seconds = 0) {
  await service.signIn(page);
  const recorder = new RecordingUser(page);
  await recorder.start();
  await recorder.reach(seconds);
  return recorder;
}

/** Records until the device has no room for more. */
export async function recordUntilFull(page: Page, service: JourneyService) {
  const devtools = await page.context().newCDPSession(page);
  const allow = (quotaSize?: number) =>
    devtools.send('Storage.overrideQuotaForOrigin', { origin: service.address, quotaSize });
  await allow(500_000);
  const recorder = await record(page, service);
  const notice = page.getByText('Paused because this device couldn’t save the recording').last();
  await expect(notice).toBeVisible({ timeout: 40_000 });
  return { recorder, seconds: await recorder.length(), makeRoom: () => allow() };
}

/** From now on the service gets no more sound, neither live nor as a file. */
export async function refuseSound(service: JourneyService) {
  await service.script('GET /ws/realtime/transcribe', { close: 1013 }, 1000);
  await service.script('POST /recording-uploads*', { status: 503 }, 1000);
  await service.cut();
}

/** How many records lie in a store of the device. */
export const countStored = (page: Page, database: string, store: string) =>
  page.evaluate(
    ([name, wanted]) =>
      new Promise<number>((resolve, reject) => {
        const opening = indexedDB.open(name);
        // Made here, it would have no stores, and keep the page from making it.
        opening.onupgradeneeded = () => {
          opening.transaction!.abort();
          resolve(0);
        };
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const opened = opening.result;
          const counting = opened.transaction(wanted).objectStore(wanted).count();
          counting.onsuccess = () => resolve(counting.result);
          opened.close();
        };
      }),
    [database, store] as const,
  );

/** How much this device still holds of recordings. */
export const leftOnDevice = async (page: Page) =>
  (await countStored(page, 'vorlane-recording-segments', 'manifests')) +
  (await countStored(page, 'vorlane-recording-recovery', 'recording-jobs'));

/** Waits until this device holds nothing more of any recording. */
export const untilAllSent = (page: Page) =>
  expect.poll(() => leftOnDevice(page), { timeout: longestWayMs }).toBe(0);

interface Answer {
  moments: { id: string }[];
  recording?: { downloadUrl: string };
}

interface Sought {
  email?: string;
  /** So many were begun after it. */
  newer?: number;
}

async function listener(service: JourneyService, { email, newer = 0 }: Sought = {}) {
  const { accessToken } = await service.newSession(email);
  const ask = async (path: string) => {
    const headers = { Authorization: `Bearer ${accessToken}` };
    return (await (await fetch(`${service.address}/api/v1${path}`, { headers })).json()) as Answer;
  };
  const { id } = (await ask('/moments')).moments[newer]!;
  return { ask, newest: `/moments/${id}?includes=MOMENT_INCLUDE_RECORDING_URL` };
}

/** What somebody hears who plays their newest recording: each second of the microphone's file, in order. */
export async function hearNewest(page: Page, service: JourneyService, sought?: Sought) {
  const { ask, newest } = await listener(service, sought);
  let address: string | undefined;
  const play = async () => (address = (await ask(newest)).recording?.downloadUrl);
  await expect.poll(play, { timeout: longestWayMs }).toBeTruthy();
  return secondsHeard(page, address!);
}

/** How much sound the microphone of a busy machine gives in a second: it stands still now and then, but skips nothing. */
const slowestMicrophone = 0.8;

type Heard = Awaited<ReturnType<typeof secondsHeard>>;

/** Whether a second of the microphone's file comes after another one. The file begins anew at its end. */
const isNext = (before: number | undefined, second: number | undefined) =>
  before !== undefined && second === (before + 1) % toneCount;

/** A click in the sound can look like the tone beside the right one, for a tenth of a second that belongs to its second. */
function withoutClicks(heard: Heard): Heard {
  const clear: Heard = [];
  for (const { second, tenths } of heard) {
    const last = clear.at(-1);
    if (last?.second === second) last.tenths += tenths;
    else if (tenths > 1) clear.push({ second, tenths });
    else if (last) last.tenths += tenths;
  }
  return clear;
}

const lengthOf = (heard: Heard): number => heard.reduce((sum, { tenths }) => sum + tenths, 0) / 10;

/** How often the microphone was opened for what is heard. */
const takesIn = (heard: Heard): number =>
  withoutClicks(heard).filter(({ second }, place, all) => {
    const before = all[place - 1]?.second ?? Infinity;
    return second < before && !isNext(before, second);
  }).length;

interface Expected {
  seconds: number;
  takes?: number;
  repeats?: number;
  leastTenths?: number;
}

/**
 * Fails unless so many seconds are there, none missing in between. The file of the microphone begins anew for each of
 * the takes, some time before its sound counts. `repeats`: how often a moment may be heard twice. `leastTenths`: what is
 * there of a second that is not torn.
 */
export function expectWhole(
  heard: Heard,
  { seconds, takes = 1, repeats = 0, leastTenths = 8 }: Expected,
) {
  const story = heard.map(({ second, tenths }) => `${second}:${tenths}`).join(' ');
  const clear = withoutClicks(heard);
  const breaks = clear.filter(({ second }, place) => !isNext(clear[place - 1]?.second, second));
  const stepsBack = clear.filter(({ second }, place) => isNext(second, clear[place - 1]?.second));
  const begun = breaks.length - Math.min(stepsBack.length, repeats);
  // A take may happen to begin with the second that the one before it has ended with. Of a lost one the length tells.
  expect(begun, story).toBeLessThanOrEqual(takes);
  const isInside = (place: number) =>
    !breaks.includes(clear[place]!) && clear[place + 1] && !breaks.includes(clear[place + 1]!);
  const isTorn = (place: number) => isInside(place) && clear[place]!.tenths < leastTenths;
  const tears = clear.filter((_, place) => isTorn(place) && !isTorn(place - 1));
  // A take that happens to begin with the second after the last one shows no break, but looks like a tear.
  expect(tears.length, story).toBeLessThanOrEqual(takes - begun);
  expect(lengthOf(heard), story).toBeGreaterThanOrEqual(seconds * slowestMicrophone);
}

/**
 * For a microphone whose sound goes on while nobody records: each second is there once, in order, and begins anew
 * at most once. Seconds are missing only between the takes.
 */
export function expectEachOnce(
  heard: Heard,
  { seconds, takes }: { seconds: number; takes: number },
) {
  const story = heard.map(({ second, tenths }) => `${second}:${tenths}`).join(' ');
  const order = withoutClicks(heard).map(({ second }) => second);
  expect(new Set(order).size, story).toBe(order.length);
  expect(takesIn(heard), story).toBeLessThanOrEqual(2);
  const gaps = order.slice(1).filter((second, place) => !isNext(order[place], second));
  expect(gaps.length, story).toBeLessThan(takes);
  expect(lengthOf(heard), story).toBeGreaterThanOrEqual(seconds);
}
