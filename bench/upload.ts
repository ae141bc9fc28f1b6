/*
 * Sends the same large file in two ways: as a bare form post, and through the import dialog of the
 * page. The file is made and hashed once, then each run does the bare upload first and the import
 * second. A trace covers only the time between choosing the file and confirming, so tracing does
 * not slow down either of the timed uploads.
 */
import { createHash, randomBytes } from 'node:crypto';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Browser, Page } from '@playwright/test';
import { encodePcmWav } from '#features/microphone/audio/wav.ts';
import { median, type Measurement } from './measure.ts';
import { leaveSpeakersUnnamed, openPage } from './recordingPage.ts';
import { tasksIn } from './tasks.ts';
import { withFolder } from './withFolder.ts';
import { type BenchService, withService } from './withService.ts';

const runs = 3;
const megabytes = 200;
const type = 'audio/wav';
/** The time that the user takes to read the confirmation dialog. */
const readingMs = 3000;

/**
 * Measures how fast a long recording is imported, against a plain upload of the same file, and whether the page stays
 * responsive.
 */
export const measureUpload = (browser: Browser): Promise<Measurement[]> =>
  withFolder(async (folder) => {
    const file = join(folder, 'recording.wav');
    // Leaves room for the 44 bytes of a plain WAV header, so the file has 200,000,000 bytes.
    // Random bytes hardly compress, so no step can gain time by shrinking them.
    const sound = new Blob([randomBytes(megabytes * 1_000_000 - 44)]);
    const bytes = Buffer.from(await encodePcmWav([sound], 48_000).arrayBuffer());
    await writeFile(file, bytes);
    const sha256 = createHash('sha256').update(bytes).digest('hex');
    return withService(async (service) => {
      const page = await openPage(browser, service);
      await leaveSpeakersUnnamed(page);
      const times = { bare: [] as number[], imported: [] as number[] };
      const longestTasks: number[] = [];
      for (let run = 0; run < runs; run += 1) {
        // Every bare upload gets its own ticket, which is requested before the clock starts.
        const ticket = await newTicket(service, sha256, bytes.length);
        times.bare.push(await post(page, file, ticket));
        await browser.startTracing(page, { categories: ['toplevel'] });
        await chooseRecording(page, file);
        // Keeps the longest task of each run. The report takes the maximum of these and not the
        // median, so a single blocked moment in one run decides the result.
        longestTasks.push(Math.max(...tasksIn(await browser.stopTracing())));
        times.imported.push(await importRecording(page));
      }
      await page.context().close();
      // The speed is the bare time divided by the import time: 1,000 ms against 1,250 ms gives
      // 0.80, and a value over 1 means that the import was faster.
      return [
        {
          what: `Speed of an import of ${megabytes} MB after its confirmation, against a plain upload`,
          value: (median(times.bare) / median(times.imported)).toFixed(2),
          goal: 'at least 0.9',
        },
        {
          what: `Longest task after a recording of ${megabytes} MB was chosen, in processor time`,
          value: `${Math.max(...longestTasks).toFixed(0)} ms`,
          goal: 'under 50 ms',
        },
      ];
    });
  });

/**
 * The answer of the service to an upload request. The form fields are passed on unchanged with the
 * file.
 */
interface Ticket {
  uploadUrl: string;
  formFields: Record<string, string>;
}

/** Requests an address and form fields for a plain upload. */
async function newTicket(
  service: BenchService,
  sha256: string,
  sizeBytes: number,
): Promise<Ticket> {
  const { accessToken } = await service.newSession();
  const file = {
    filename: 'recording.wav',
    mimeType: type,
    sourceType: 'audio',
    sha256,
    sizeBytes,
  };
  const ticket = await service.post('/moment-assets/uploads:initiate', file, accessToken);
  // The cast checks nothing at run time, so a change in the answer of the service shows up only in
  // `post`.
  return ticket as unknown as Ticket;
}

/**
 * Uploads a file from within the page, and returns the milliseconds until the response arrives. A
 * failed upload throws, so its time never enters the median.
 */
async function post(page: Page, path: string, ticket: Ticket): Promise<number> {
  // The input is never added to the document. It only serves to hand a file on the disk to the
  // page, without passing its bytes as an argument.
  const chooser = await page.evaluateHandle(() => {
    const input = document.createElement('input');
    input.type = 'file';
    return input;
  });
  await chooser.setInputFiles(path);
  return page.evaluate(
    async ([input, { uploadUrl, formFields }]) => {
      const form = new FormData();
      for (const [name, value] of Object.entries(formFields)) form.append(name, value);
      form.append('file', input.files![0]!);
      // The clock starts when the form is complete, so building it does not count.
      const since = performance.now();
      const answer = await fetch(uploadUrl, { method: 'POST', body: form });
      if (!answer.ok) throw new Error(await answer.text());
      return performance.now() - since;
    },
    [chooser, ticket] as const,
  );
}

/** Chooses a file, and waits until the user has read the confirmation dialog. */
async function chooseRecording(page: Page, path: string): Promise<void> {
  await page.locator('input[type=file][accept*=audio]').first().setInputFiles(path);
  await confirmation(page).waitFor();
  // The trace is still running during this pause, so work that the page does behind the open
  // dialog is measured, too.
  await page.waitForTimeout(readingMs);
}

const confirmation = (page: Page) => page.getByRole('button', { name: 'Start import' });

/** Confirms the import, and returns how many milliseconds pass until the service has the recording. */
async function importRecording(page: Page): Promise<number> {
  // Starts to listen before the click, because a response that came earlier would be missed.
  const completion = page.waitForResponse(/\/moment-assets\/uploads\/[^/]+:complete$/, {
    timeout: 120_000,
  });
  // This clock runs in the test process and the one in `post` in the page. Both give only
  // differences in milliseconds, so the results can be compared.
  const since = performance.now();
  await confirmation(page).click();
  await completion;
  const passed = performance.now() - since;
  // The old dialog must be gone before the next run waits for a new one. The time was taken
  // before, so closing does not count.
  await confirmation(page).waitFor({ state: 'detached' });
  return passed;
}
