/*
 * Compares a thread of 2,000 messages with one of 20, in opening and in scrolling. The service
 * runs twice on a temporary folder: once to prepare it, and again after the threads have been
 * added. One page then opens both threads in turn, and a browser trace gives the processor time of
 * each opening.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Page } from '@playwright/test';
import { startService } from '../service/service.ts';
import { fileThread } from './fileThread.ts';
import { median, type Measurement, percent } from './measure.ts';
import { openPage } from './recordingPage.ts';
import { lateFrames } from './scrolling.ts';
import { tasksIn } from './tasks.ts';

const runs = 5;
const threads = {
  short: { title: 'A few questions', length: 20 },
  long: { title: 'A year of questions', length: 2000 },
};
const message = '[data-profile-chat-message-id]';

/** Whether a thread of a year opens and scrolls like one of an hour. */
export async function measureThread(browser: Browser): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  // Its first start makes the sample account.
  await (await startService({ data: folder, port: 0 })).close();
  // This happens between the two starts, while no service has the folder open.
  for (const thread of Object.values(threads)) fileThread(folder, thread);
  const service = await startService({ data: folder, port: 0 });
  const page = await openPage(browser, service.port);
  try {
    const openings = [];
    for (let run = 0; run < runs; run += 1) {
      // Short and long take turns, so a change in the speed of the machine affects both medians.
      const short = await open(browser, page, threads.short.title);
      openings.push({ short, long: await open(browser, page, threads.long.title) });
    }
    const ratio =
      median(openings.map(({ long }) => long)) / median(openings.map(({ short }) => short));
    // The last opening was the long thread, so the page still shows it. The short one has to be
    // opened again before its turn.
    const long = await lateFrames(browser, page, message);
    await open(browser, page, threads.short.title);
    const short = await lateFrames(browser, page, message);
    return [
      {
        what: 'Main-thread time to open a thread of 2,000 messages, against 20',
        value: ratio.toFixed(2),
        goal: 'at most 2',
      },
      {
        what: 'Frames over 16.7 ms while it scrolls, against 20 messages',
        value: `${percent(long)} / ${percent(short)}`,
        goal: '0% / 0%',
      },
    ];
  } finally {
    // Also runs when a measurement fails. The folder goes last, because the service uses it until
    // it is closed.
    await page.context().close();
    await service.close();
    await rm(folder, { recursive: true });
  }
}

/** Opens a thread from the list, and gives the work until its last message can be read. */
async function open(browser: Browser, page: Page, title: string): Promise<number> {
  await page.goto(new URL('/chat', page.url()).href);
  const link = page.getByRole('link', { name: title });
  await link.waitFor();
  // Waits for the list to finish loading, so that its work stays out of the trace that starts
  // next.
  await page.waitForLoadState('networkidle');
  await browser.startTracing(page, { categories: ['toplevel'] });
  await link.click();
  // Many elements match, and Playwright refuses to wait for a locator with several matches, hence
  // `first()`.
  await page.locator(message).first().waitFor();
  const tasks = tasksIn(await browser.stopTracing());
  // Tasks of 12, 30 and 8 ms give 50. Idle time between them does not count.
  return tasks.reduce((sum, task) => sum + task, 0);
}
