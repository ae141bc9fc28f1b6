import { createHash, randomBytes, randomUUID } from 'node:crypto';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Page } from '@playwright/test';
import { startService } from '../service/service.ts';
import { median, type Measurement } from './measure.ts';
import { BenchService, leaveSpeakersUnnamed, openPage } from './recordingPage.ts';

const runs = 3;
const megabytes = 200;
const type = 'audio/mpeg';
/** The user reads what is asked before the answer. */
const readingMs = 3000;

/** How fast a long recording is imported, against a bare request that sends the same file. */
export async function measureUpload(browser: Browser): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const service = await startService({ data: join(folder, 'data'), port: 0 });
  const file = join(folder, 'recording.mp3');
  const bytes = randomBytes(megabytes * 1_000_000);
  await writeFile(file, bytes);
  const contentMd5 = createHash('md5').update(bytes).digest('base64');
  try {
    const page = await openPage(browser, service.port);
    await leaveSpeakersUnnamed(page);
    const times = { bare: [] as number[], imported: [] as number[] };
    for (let run = 0; run < runs; run += 1) {
      const ticket = await newTicket(`http://localhost:${service.port}`, contentMd5, bytes.length);
      times.bare.push(await put(page, file, ticket));
      times.imported.push(await importRecording(page, file));
    }
    await page.context().close();
    return [
      {
        what: `Speed of a recording of ${megabytes} MB that is imported, against a bare PUT`,
        value: (median(times.bare) / median(times.imported)).toFixed(2),
        goal: 'at least 0.9',
      },
    ];
  } finally {
    await service.close();
    await rm(folder, { recursive: true });
  }
}

interface Ticket {
  uploadUrl: string;
  headers: Record<string, string>;
}

/** Where the object store takes the file as it is. */
async function newTicket(address: string, contentMd5: string, sizeBytes: number): Promise<Ticket> {
  const service = new BenchService(address);
  const { accessToken } = await service.newSession();
  const post = async <Reply>(path: string, body: object) =>
    (await service.post(path, body, accessToken)) as unknown as Reply;
  const { recordingUpload } = await post<{ recordingUpload: { recordingUploadId: string } }>(
    '/recording-uploads',
    {
      idempotency: { key: randomUUID() },
      filename: 'recording.mp3',
      segmentMimeType: type,
      startedAt: new Date(),
    },
  );
  const path = `/recording-uploads/${recordingUpload.recordingUploadId}/multipart/parts:ticket`;
  return (await post<{ ticket: Ticket }>(path, { partNumber: 1, contentMd5, sizeBytes })).ticket;
}

async function put(page: Page, path: string, ticket: Ticket): Promise<number> {
  const chooser = await page.evaluateHandle(() => {
    const input = document.createElement('input');
    input.type = 'file';
    return input;
  });
  await chooser.setInputFiles(path);
  return page.evaluate(
    async ([input, { uploadUrl, headers }]) => {
      const since = performance.now();
      const answer = await fetch(uploadUrl, { method: 'PUT', headers, body: input.files![0] });
      if (!answer.ok) throw new Error(await answer.text());
      return performance.now() - since;
    },
    [chooser, ticket] as const,
  );
}

/** From the user's word until the service has the recording. */
async function importRecording(page: Page, path: string): Promise<number> {
  await page.locator('input[type=file][accept*=audio]').first().setInputFiles(path);
  const completion = page.waitForResponse(/\/moment-assets\/uploads\/[^/]+:complete$/, {
    timeout: 120_000,
  });
  const confirm = page.getByRole('button', { name: 'Start import' });
  await confirm.waitFor();
  await page.waitForTimeout(readingMs);
  const since = performance.now();
  await confirm.click();
  await completion;
  const passed = performance.now() - since;
  await confirm.waitFor({ state: 'detached' });
  return passed;
}
