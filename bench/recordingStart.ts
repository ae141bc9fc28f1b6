import type { Browser, Page } from '@playwright/test';
import { median, type Measurement } from './measure.ts';
import { openRecordingPage, startButton, stopRecording } from './recordingPage.ts';
import { withService } from './withService.ts';

const runs = 7;
/** What the last recording left to do must not hold up the next. */
const restMs = 1000;
/** Shorter ones may hold nothing worth saving. */
const recordedMs = 1500;

/** What a microphone gives after a click: its first sample, and the first that is recorded. */
interface Delays {
  captured: number;
  recorded: number;
}

/** What listens within a page. */
interface Probe {
  /** Told of the stream of a microphone, and of the one that is recorded. */
  hear(step: keyof Delays, stream: MediaStream): void;
  /** From the last click, on the clock of the page. */
  delays?: { [Step in keyof Delays]: Promise<number> };
}

/** How soon a click records, against a page that does nothing but open the microphone. */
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
      // Asks the page nothing until it is over: looking for elements would take its time.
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
        what: 'From the click to the first recorded one, which the service has to allow',
        value: against('recorded'),
        goal: 'none',
      },
    ];
  });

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
      await (window as unknown as Probed).probe.delays!.captured;
      stream.getTracks().forEach((track) => track.stop());
    };
    document.body.replaceChildren(button);
  });
  return bare;
}

const delayTo = (step: keyof Delays, page: Page): Promise<number> =>
  page.evaluate((name) => (window as unknown as Probed).probe.delays![name], step);

/** Runs in the page, before everything else. */
function installProbe(): void {
  const { MediaStreamTrackProcessor: Processor } = window as unknown as {
    MediaStreamTrackProcessor: new (about: object) => { readable: ReadableStream };
  };
  const probe: Probe = { hear() {} };
  Object.assign(window, { probe });
  addEventListener(
    'click',
    ({ timeStamp }) => {
      const heard: { [Step in keyof Delays]?: (delay: number) => void } = {};
      probe.delays = {
        captured: new Promise((resolve) => (heard.captured = resolve)),
        recorded: new Promise((resolve) => (heard.recorded = resolve)),
      };
      probe.hear = async (step, stream) => {
        const track = stream.getAudioTracks()[0]!.clone();
        const { value } = await new Processor({ track, maxBufferSize: 100 }).readable
          .getReader()
          .read();
        track.stop();
        heard[step]!(value.timestamp / 1000 - timeStamp);
      };
    },
    true,
  );
  const { mediaDevices } = navigator;
  const openMicrophone = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (wanted) => {
    const stream = await openMicrophone(wanted);
    probe.hear('captured', stream);
    return stream;
  };
  const { start } = MediaRecorder.prototype;
  MediaRecorder.prototype.start = function (slice) {
    probe.hear('recorded', this.stream);
    start.call(this, slice);
  };
}
