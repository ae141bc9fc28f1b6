import { join } from 'node:path';
import type { Browser } from '@playwright/test';
import { startService } from '../service/service.ts';
import { seedYears } from './seedYears.ts';
import { median, type Measurement } from './measure.ts';
import { openAfresh, shows } from './visit.ts';
import { withFolder } from './withFolder.ts';
import { BenchService } from './withService.ts';

const few = 200;
const many = 10_000;
const runs = 3;
const slowDown = 4;
/**
 * A response with suggestions that takes longer than this is incomplete: the service is still searching conversations.
 */
const unfinishedMs = 4000;

type Step = 'start' | 'search' | 'suggestions' | 'profile' | 'thread';

const lines: [step: Step, what: string, goal: string][] = [
  ['start', 'Time until a service has started and lists the newest of', 'at most 1.5'],
  ['search', 'Time of the first search among', 'at most 3'],
  ['suggestions', 'Time of the first suggestions from', 'at most 1.5'],
  [
    'profile',
    'Time to load the monthly and daily reviews in the profile of a user with',
    'at most 1.5',
  ],
  ['thread', 'Time until the first thread is shown to a user with', 'at most 1.5'],
];

/** Starts the service, makes each kind of request once, and returns how many milliseconds each took. */
async function firstAnswers(browser: Browser, folder: string): Promise<Record<Step, number>> {
  let began = performance.now();
  const taken = () => {
    const ms = performance.now() - began;
    began = performance.now();
    return ms;
  };
  const service = await startService({ data: folder, port: 0 });
  const client = new BenchService(`http://localhost:${service.port}`);
  const { accessToken, refreshToken } = await client.newSession();
  const ask = async (path: string) => {
    const headers = { Authorization: `Bearer ${accessToken}` };
    const answer = await fetch(`${client.address}/api/v1${path}`, { headers });
    if (!answer.ok) throw new Error(`${path}: ${answer.status}`);
    await answer.text();
  };
  const today = new Date().toISOString().slice(0, 10);
  // Take the last month, because on its first days the current month has hardly any conversations.
  const lastMonth = new Date(new Date().setUTCDate(0)).toISOString().slice(0, 7);
  try {
    await ask('/moments');
    const start = taken();
    await ask('/moments?query=lighthouse');
    const search = taken();
    await ask('/suggestions');
    const suggestions = taken();
    await ask(`/profile/conversation-composition?month=${lastMonth}&time_zone=UTC`);
    await ask(`/profile/temporal-recall?day=${today}&time_zone=UTC`);
    const profile = taken();
    const { context, page, tools } = await openAfresh(browser, refreshToken);
    await tools.send('Emulation.setCPUThrottlingRate', { rate: slowDown });
    await page.goto(`${client.address}/chat`, { waitUntil: 'commit' });
    await shows('a[href^="/chat/"][href*="-"]')(page);
    const thread = taken();
    await context.close();
    return { start, search, suggestions, profile, thread };
  } finally {
    await service.close();
  }
}

/** Measures whether a user with years of conversations waits longer than a user with two months of them. */
export const measureYears = (browser: Browser): Promise<Measurement[]> =>
  withFolder(async (folder) => {
    const [months, years] = [join(folder, 'months'), join(folder, 'years')];
    for (const [data, count] of [
      [months, few],
      [years, many],
    ] as const) {
      await seedYears(data, count);
      // The service searches old conversations for suggestions only once. Repeat the requests until this search has
      // ended.
      while ((await firstAnswers(browser, data)).suggestions > unfinishedMs);
    }
    const answers: Record<'months' | 'years', Record<Step, number>>[] = [];
    for (let run = 0; run < runs; run += 1)
      answers.push({
        months: await firstAnswers(browser, months),
        years: await firstAnswers(browser, years),
      });
    return lines.map(([step, what, goal]) => {
      const ratio =
        median(answers.map((each) => each.years[step])) /
        median(answers.map((each) => each.months[step]));
      return { what: `${what} 10,000 conversations, against 200`, value: ratio.toFixed(2), goal };
    });
  });
