import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Page } from '@playwright/test';
import { startService } from '../service/service.ts';
import { median, type Measurement } from './measure.ts';
import { BenchService } from './recordingPage.ts';
import { shows, visit } from './visit.ts';

const runs = 5;

/** Opens the form for a new goal as soon as there is a button for it, and types into it. */
async function typesGoal(page: Page) {
  await shows('[role="tabpanel"][data-state="active"] section button')(page);
  await page.getByRole('button', { name: 'New goal' }).click();
  await page.getByRole('textbox').first().pressSequentially('a');
}

/** Whether somebody of whom much is known can write as soon as somebody of whom nothing is known. */
export async function measureProfilePage(browser: Browser): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'vorlane-bench-'));
  const service = await startService({ data: folder, port: 0 });
  const client = new BenchService(`http://localhost:${service.port}`);
  const address = `${client.address}/profile?tab=actions`;
  const open = async (email: string) => {
    const { refreshToken } = await client.newSession(email);
    const { busySeconds } = await visit(browser, address, typesGoal, refreshToken);
    return busySeconds;
  };
  try {
    await client.completeOnboarding(await client.newSession('new@example.com'));
    const visits = [];
    for (let run = 0; run < runs; run += 1) {
      visits.push({
        year: await open('maud@example.com'),
        nothing: await open('new@example.com'),
      });
    }
    const ratio =
      median(visits.map(({ year }) => year)) / median(visits.map(({ nothing }) => nothing));
    return [
      {
        what: 'Main-thread time until the profile of a year takes typing, against an empty one',
        value: ratio.toFixed(2),
        goal: 'at most 2',
      },
    ];
  } finally {
    await service.close();
    await rm(folder, { recursive: true });
  }
}
