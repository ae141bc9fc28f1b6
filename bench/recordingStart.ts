import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from '@playwright/test';
import { startService } from '../service/service.ts';
import { median, type Measurement } from './measure.ts';
import { openRecordingPage, startRecording, stopRecording } from './recordingPage.ts';

const runs = 7;
/** Shorter ones may hold nothing worth saving. */
const recordedMs = 1500;

/** What listens within the page. */
interface Probe {
  /** When the next sample of a stream was captured, on the clock of the page. */
  captureTime(stream: MediaStream): Promise<number>;
  /** From the last click to the first sample that its recorder got. */
  delay?: Promise<number>;
}

/** How soon a click records, against a page that does nothing but open the microphone. */
export async function measureRecordingStart(browser: Browser): Promise<Measurement[]> {
  const data = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const service = await startService({ data, port: 0 });
  try {
    const page = await openRecordingPage(browser, service.port, installProbe);
    const delays = { bare: [] as number[], recorded: [] as number[] };
    for (let run = 0; run < runs; run += 1) {
      delays.bare.push(await page.evaluate(openMicrophone));
      await startRecording(page);
      delays.recorded.push(await page.evaluate(() => (window as unknown as Probed).probe.delay!));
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

/** Runs in the page, before everything else. */
function installProbe(): void {
  const probe: Probe = {
    async captureTime(stream) {
      const track = stream.getAudioTracks()[0]!.clone();
      const { MediaStreamTrackProcessor: Processor } = window as unknown as {
        MediaStreamTrackProcessor: new (about: object) => { readable: ReadableStream };
      };
      const { value } = await new Processor({ track }).readable.getReader().read();
      track.stop();
      return value.timestamp / 1000;
    },
  };
  Object.assign(window, { probe });
  let clickedAt: number | undefined;
  addEventListener('click', ({ timeStamp }) => (clickedAt = timeStamp), true);
  const { start } = MediaRecorder.prototype;
  MediaRecorder.prototype.start = function (slice) {
    const since = clickedAt;
    clickedAt = undefined;
    if (since !== undefined)
      probe.delay = probe.captureTime(this.stream).then((capturedAt) => capturedAt - since);
    start.call(this, slice);
  };
}

/** Runs in the page. */
async function openMicrophone(): Promise<number> {
  const since = performance.now();
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const capturedAt = await (window as unknown as Probed).probe.captureTime(stream);
  stream.getTracks().forEach((track) => track.stop());
  return capturedAt - since;
}
