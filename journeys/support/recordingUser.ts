import type { Page } from '@playwright/test';
import { expect, type JourneyService } from './service.ts';
import { secondsIn, toneCount } from './tones.ts';

/** The longest time that an upload may take. The client waits longer after each failure, and a busy machine is slow. */
const uploadTimeoutMs = 90_000;

/** The title of a recording, before and after it has a summary. */
export const recordedTitle = /^(Recording · \d\d:\d\d|This is a sample conversation(?!\.))/;

/** Waits for the response that confirms that the moment has the sound of its recording. */
export const soundArrives = (page: Page) =>
  page.waitForResponse(/\/moments\/\d+\/sources$/, { timeout: uploadTimeoutMs });

/** Uses the recorder in one window, like a user. */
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

  /** Starts the first recording in a browser, which begins with a guide to the microphone's permission. */
  async start() {
    await this.press();
    await this.page.getByRole('button', { name: 'Continue to recording' }).click();
  }

  /** Starts a recording in a browser that has already shown the guide to the microphone's permission. */
  async press() {
    // A dialog asks for the speakers' names after a recording. Close the dialog whenever it appears.
    const question = this.page.getByRole('dialog', { name: 'Who spoke?' });
    const cancel = question.getByRole('button', { name: 'Cancel' });
    // The dialog closes by itself when the user opens the recording, so ignore a click that fails.
    await this.page.addLocatorHandler(question, () =>
      cancel.click({ timeout: 5000 }).catch(() => {}),
    );
    await this.startButton.click();
  }

  /** Returns the length of the recording in seconds. */
  async length() {
    const [minutes, seconds] = (await this.#home.getByRole('timer').textContent())!.split(':');
    return Number(minutes) * 60 + Number(seconds);
  }

  /** Waits until the live transcript has its first words, so that the service must have received sound. */
  async untilTranscribed() {
    await expect(this.#home.getByText(/sample/).first()).toBeVisible({ timeout: 30_000 });
  }

  /** Waits until the recording has this length. */
  async reach(seconds: number) {
    await expect.poll(() => this.length(), { timeout: 60_000 }).toBeGreaterThanOrEqual(seconds);
  }

  /** Stops the recording, and waits until its moment has the sound. */
  async stop() {
    const arrival = soundArrives(this.page);
    await this.stopButton.click();
    expect((await arrival).ok()).toBe(true);
  }
}

/** Signs in, starts the first recording in this browser, and waits until the recording has this length. */
export async function record(page: Page, service: JourneyService, seconds = 0) {
  await service.signIn(page);
  const recorder = new RecordingUser(page);
  await recorder.start();
  await recorder.reach(seconds);
  return recorder;
}

/** Limits the disk space of the page, and records until new sound is only in memory. */
export async function recordUntilFull(page: Page, service: JourneyService) {
  const devtools = await page.context().newCDPSession(page);
  const allow = (quotaSize?: number) =>
    devtools.send('Storage.overrideQuotaForOrigin', { origin: service.address, quotaSize });
  await allow(500_000);
  const recorder = await record(page, service);
  const warning = page.getByText('Free some space and keep this page open').last();
  await expect(warning).toBeVisible({ timeout: 40_000 });
  return { recorder, seconds: await recorder.length(), warning, makeRoom: () => allow() };
}

/** Makes the service refuse all sound from now on, both live audio and uploads. */
export async function refuseSound(service: JourneyService) {
  await service.script('GET /ws/realtime/transcribe', { close: 1013 }, 1000);
  await service.script('POST /recording-uploads*', { status: 503 }, 1000);
  await service.cut();
}

/** Returns the number of records in an object store. */
export const countStored = (page: Page, database: string, store: string) =>
  page.evaluate(
    ([name, wanted]) =>
      new Promise<number>((resolve, reject) => {
        const opening = indexedDB.open(name);
        // The database doesn't exist yet. Don't create it here, because the page would then find a database without its
        // stores.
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

/** Returns the number of recordings that are not completely uploaded yet. */
export const leftOnDevice = async (page: Page) =>
  (await countStored(page, 'vorlane-recording-segments', 'manifests')) +
  (await countStored(page, 'vorlane-recording-recovery', 'recording-jobs'));

/** Waits until this device has uploaded all recordings. */
export const untilAllSent = (page: Page) =>
  expect.poll(() => leftOnDevice(page), { timeout: uploadTimeoutMs }).toBe(0);

interface Answer {
  moments: { id: string }[];
  recording?: { downloadUrl: string };
  transcript?: { segments?: { startMs?: string; durationMs?: string }[] };
}

interface Sought {
  email?: string;
  /** The number of newer recordings to skip. */
  newer?: number;
}

async function findNewest(service: JourneyService, { email, newer = 0 }: Sought = {}) {
  const { accessToken } = await service.newSession(email);
  const ask = async (path: string) => {
    const headers = { Authorization: `Bearer ${accessToken}` };
    return (await (await fetch(`${service.address}/api/v1${path}`, { headers })).json()) as Answer;
  };
  const { id } = (await ask('/moments')).moments[newer]!;
  return { ask, newest: `/moments/${id}` };
}

/** Returns which seconds of the microphone's file the user's newest recording contains, in their order. */
export async function secondsOfNewest(page: Page, service: JourneyService, sought?: Sought) {
  const { ask, newest } = await findNewest(service, sought);
  let address: string | undefined;
  const play = async () =>
    (address = (await ask(`${newest}?includes=MOMENT_INCLUDE_RECORDING_URL`)).recording
      ?.downloadUrl);
  await expect.poll(play, { timeout: uploadTimeoutMs }).toBeTruthy();
  return secondsIn(page, address!);
}

/** Returns where the transcript of the newest recording ends, in seconds. */
export async function lastWordOfNewest(service: JourneyService) {
  const { ask, newest } = await findNewest(service);
  const { transcript } = await ask(`${newest}/transcript`);
  const { startMs = 0, durationMs = 0 } = transcript?.segments?.at(-1) ?? {};
  return (Number(startMs) + Number(durationMs)) / 1000;
}

/**
 * The seconds of sound that the fake microphone delivers per second, at least. On a busy machine, it sometimes pauses,
 * but never skips sound.
 */
const slowestMicrophone = 0.8;

type RecordedSeconds = Awaited<ReturnType<typeof secondsIn>>;

/** Whether a second of the microphone's file follows another one. After its end, the file starts again. */
const isNext = (before: number | undefined, second: number | undefined) =>
  before !== undefined && second === (before + 1) % toneCount;

/**
 * Removes errors that a click in the sound has caused. For a tenth of a second, a click can look like the tone of
 * another second.
 */
function withoutClicks(recorded: RecordedSeconds): RecordedSeconds {
  const clear: RecordedSeconds = [];
  for (const { second, tenths } of recorded) {
    const last = clear.at(-1);
    if (last?.second === second) last.tenths += tenths;
    else if (tenths > 1) clear.push({ second, tenths });
    else if (last) last.tenths += tenths;
  }
  return clear;
}

const lengthOf = (recorded: RecordedSeconds): number =>
  recorded.reduce((sum, { tenths }) => sum + tenths, 0) / 10;

/** Returns how often the microphone was opened for this recording. Its file starts from the beginning each time. */
const countTakes = (recorded: RecordedSeconds): number =>
  withoutClicks(recorded).filter(({ second }, place, all) => {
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
 * Expects that a recording has the given length, without missing sound. The microphone's file starts from its beginning
 * for each take, some time before the take begins.
 * `repeats` is how often some sound may occur twice. `leastTenths` is how many tenths of each second must be present.
 */
export function expectWhole(
  recorded: RecordedSeconds,
  { seconds, takes = 1, repeats = 0, leastTenths = 8 }: Expected,
) {
  const story = recorded.map(({ second, tenths }) => `${second}:${tenths}`).join(' ');
  const clear = withoutClicks(recorded);
  const breaks = clear.filter(({ second }, place) => !isNext(clear[place - 1]?.second, second));
  const stepsBack = clear.filter(({ second }, place) => isNext(second, clear[place - 1]?.second));
  const begun = breaks.length - Math.min(stepsBack.length, repeats);
  // There may be fewer breaks than takes: a take may begin with the same second with which the previous one has ended.
  // The length below shows whether a take is missing.
  expect(begun, story).toBeLessThanOrEqual(takes);
  const isInside = (place: number) =>
    !breaks.includes(clear[place]!) && clear[place + 1] && !breaks.includes(clear[place + 1]!);
  const isTorn = (place: number) => isInside(place) && clear[place]!.tenths < leastTenths;
  const tears = clear.filter((_, place) => isTorn(place) && !isTorn(place - 1));
  // A take may also begin with the second that follows the end of the previous take. This looks like an incomplete
  // second and not like a break.
  expect(tears.length, story).toBeLessThanOrEqual(takes - begun);
  expect(lengthOf(recorded), story).toBeGreaterThanOrEqual(seconds * slowestMicrophone);
}

/**
 * Expects that a recording contains each second only once, in order, and that sound is missing only between takes. For
 * a microphone whose file continues to play during a pause.
 */
export function expectEachOnce(
  recorded: RecordedSeconds,
  { seconds, takes }: { seconds: number; takes: number },
) {
  const story = recorded.map(({ second, tenths }) => `${second}:${tenths}`).join(' ');
  const order = withoutClicks(recorded).map(({ second }) => second);
  expect(new Set(order).size, story).toBe(order.length);
  expect(countTakes(recorded), story).toBeLessThanOrEqual(2);
  const gaps = order.slice(1).filter((second, place) => !isNext(order[place], second));
  expect(gaps.length, story).toBeLessThan(takes);
  expect(lengthOf(recorded), story).toBeGreaterThanOrEqual(seconds);
}
