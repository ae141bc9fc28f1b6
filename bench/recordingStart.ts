import type { Browser, Page } from '@playwright/test';
import { median, type Measurement } from './measure.ts';
import { openRecordingPage, startButton, stopRecording } from './recordingPage.ts';
import { withService } from './withService.ts';

const runs = 7;
/** The pause before each click. The page uses it to finish the work of the previous recording. */
const restMs = 1000;
/** The length of each recording. A shorter one may contain too little sound to be saved. */
const recordedMs = 1500;

/** Milliseconds from a click to the first sample of the microphone, and to the first recorded sample. */
interface Delays {
  captured: number;
  recorded: number;
}

/** The part of the measurement that runs in the page. */
interface Probe {
  /** Measures the delay to the first sample of a stream. */
  timeFirstSample(step: keyof Delays, stream: MediaStream): void;
  /** The delays after the last click, measured with the page's clock. */
  delays?: { [Step in keyof Delays]: Promise<number> };
}

/** Measures how soon a click starts a recording, against a page that only opens the microphone. */
export const measureRecordingStart = (browser: Browser): Promise<Measurement[]> =>
  withService(async (service) => {
    const page = await openRecordingPage(browser, service, installProbe);
    const bare = await openBarePage(page);
    const bareDelays: number[] = [];
    const delays: Delays[] = [];
    for (let run = 0; run < runs; run += 1) {
      await bare.bringToFront();
      await page.waitForTimeout(restMs);
      await bare.getByRole('button').click();
      bareDelays.push(await delayTo('captured', bare));
      await page.bringToFront();
      await page.waitForTimeout(restMs);
      await startButton(page).click();
      // Don't search for elements before the recording has started. That would take processor time of the page.
      const recorded = await delayTo('recorded', page);
      delays.push({ recorded, captured: await delayTo('captured', page) });
      await page.waitForTimeout(recordedMs);
      await stopRecording(page);
    }
    await page.context().close();
    const against = (step: keyof Delays) =>
      (median(delays.map((delay) => delay[step])) / median(bareDelays)).toFixed(2);
    return [
      {
        what: 'From the click to the first captured sample, against a bare microphone',
        value: against('captured'),
        goal: 'under 1.5',
      },
      {
        what: 'From the click to the first recorded sample, which needs a response of the service',
        value: against('recorded'),
        goal: 'none',
      },
    ];
  });

type Probed = { probe: Probe };

/** Opens a page in the same browser that has only a button for opening the microphone. */
async function openBarePage(page: Page): Promise<Page> {
  const bare = await page.context().newPage();
  await bare.goto(`${new URL(page.url()).origin}/api/v1/auth/config`);
  await bare.evaluate(() => {
    const button = document.createElement('button');
    button.textContent = 'Record';
    button.onclick = async () => {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      await (window as unknown as Probed).probe.delays!.captured;
      stream.getTracks().forEach((track) => track.stop());
    };
    document.body.replaceChildren(button);
  });
  return bare;
}

const delayTo = (step: keyof Delays, page: Page): Promise<number> =>
  page.evaluate((name) => (window as unknown as Probed).probe.delays![name], step);

/** Runs in the page before all other scripts. */
function installProbe(): void {
  const { MediaStreamTrackProcessor: Processor } = window as unknown as {
    MediaStreamTrackProcessor: new (about: object) => { readable: ReadableStream };
  };
  const probe: Probe = { timeFirstSample() {} };
  Object.assign(window, { probe });
  addEventListener(
    'click',
    ({ timeStamp }) => {
      const report: { [Step in keyof Delays]?: (delay: number) => void } = {};
      probe.delays = {
        captured: new Promise((resolve) => (report.captured = resolve)),
        recorded: new Promise((resolve) => (report.recorded = resolve)),
      };
      probe.timeFirstSample = async (step, stream) => {
        const track = stream.getAudioTracks()[0]!.clone();
        const { value } = await new Processor({ track, maxBufferSize: 100 }).readable
          .getReader()
          .read();
        track.stop();
        report[step]!(value.timestamp / 1000 - timeStamp);
      };
    },
    true,
  );
  const { mediaDevices } = navigator;
  const openMicrophone = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (wanted) => {
    const stream = await openMicrophone(wanted);
    probe.timeFirstSample('captured', stream);
    return stream;
  };
  const { start } = MediaRecorder.prototype;
  MediaRecorder.prototype.start = function (slice) {
    probe.timeFirstSample('recorded', this.stream);
    start.call(this, slice);
  };
}
