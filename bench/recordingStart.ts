import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Locator, Page } from '@playwright/test';
import { startService } from '../service/service.ts';
import { median, type Measurement } from './measure.ts';
import { openRecordingPage, startButton, stopRecording } from './recordingPage.ts';

const runs = 7;
/** What the last recording left to do must not hold up the next. */
const restMs = 1000;
/** Shorter ones may hold nothing worth saving. */
const recordedMs = 1500;

/** What listens within a page. */
interface Probe {
  /** Told which stream is recorded after a click. */
  hear(stream: MediaStream): void;
  /** From the last click to the first sample after it, on the clock of the page. */
  delay?: Promise<number>;
}

/** How soon a click records, against a page that does nothing but open the microphone. */
export async function measureRecordingStart(browser: Browser): Promise<Measurement[]> {
  const data = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const service = await startService({ data, port: 0 });
  try {
    const page = await openRecordingPage(browser, service.port, installProbe);
    const bare = await openBarePage(page);
    const delays = { bare: [] as number[], recorded: [] as number[] };
    for (let run = 0; run < runs; run += 1) {
      await page.waitForTimeout(restMs);
      delays.bare.push(await delayAfterClick(bare, bare.getByRole('button')));
      await page.waitForTimeout(restMs);
      delays.recorded.push(await delayAfterClick(page, startButton(page)));
      await page.waitForTimeout(recordedMs);
      await stopRecording(page);
    }
    await page.context().close();
    const ratio = median(delays.recorded) / median(delays.bare);
    return [
      {
        what: 'From the click to the first recorded sample, against a bare microphone',
        value: ratio.toFixed(2),
        goal: 'under 1.5',
      },
    ];
  } finally {
    await service.close();
    await rm(data, { recursive: true });
  }
}

type Probed = { probe: Probe };

/** A page of the same browser with nothing but a button that opens the microphone. */
async function openBarePage(page: Page): Promise<Page> {
  const bare = await page.context().newPage();
  await bare.goto(`${new URL(page.url()).origin}/api/v1/auth/config`);
  await bare.evaluate(() => {
    const button = document.createElement('button');
    button.textContent = 'Record';
    button.onclick = async () => {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      const { probe } = window as unknown as Probed;
      probe.hear(stream);
      await probe.delay;
      stream.getTracks().forEach((track) => track.stop());
    };
    document.body.replaceChildren(button);
  });
  return bare;
}

/** Asks the page nothing until it is over: looking for elements would take its time. */
async function delayAfterClick(page: Page, button: Locator): Promise<number> {
  await button.click();
  return page.evaluate(() => (window as unknown as Probed).probe.delay!);
}

/** Runs in the page, before everything else. */
function installProbe(): void {
  const probe: Probe = { hear() {} };
  Object.assign(window, { probe });
  addEventListener(
    'click',
    ({ timeStamp }) => {
      probe.delay = new Promise((resolve) => {
        probe.hear = async (stream) => {
          probe.hear = () => {};
          const track = stream.getAudioTracks()[0]!.clone();
          const { MediaStreamTrackProcessor: Processor } = window as unknown as {
            MediaStreamTrackProcessor: new (about: object) => { readable: ReadableStream };
          };
          const { value } = await new Processor({ track }).readable.getReader().read();
          track.stop();
          resolve(value.timestamp / 1000 - timeStamp);
        };
      });
    },
    true,
  );
  const { start } = MediaRecorder.prototype;
  MediaRecorder.prototype.start = function (slice) {
    probe.hear(this.stream);
    start.call(this, slice);
  };
}
