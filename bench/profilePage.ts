import type { Browser, Page } from '@playwright/test';
import { median, type Measurement } from './measure.ts';
import { shows, visit } from './visit.ts';
import { withService } from './withService.ts';

const runs = 5;

/** Opens the form for a new goal as soon as its button appears, and types into the form. */
async function typesGoal(page: Page) {
  await shows('[role="tabpanel"][data-state="active"] section button')(page);
  await page.getByRole('button', { name: 'New goal' }).click();
  await page.getByRole('textbox').first().pressSequentially('a');
}

/** Measures whether a profile with the data of a year accepts typing as soon as an empty one. */
export const measureProfilePage = (browser: Browser): Promise<Measurement[]> =>
  withService(async (service) => {
    const address = `${service.address}/profile?tab=actions`;
    const open = async (email: string) => {
      const { refreshToken } = await service.newSession(email);
      const { busySeconds } = await visit(browser, address, typesGoal, refreshToken);
      return busySeconds;
    };
    await service.completeOnboarding(await service.newSession('new@example.com'));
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
        what: 'Main-thread time until the profile of a year accepts typing, against an empty profile',
        value: ratio.toFixed(2),
        goal: 'at most 1.4',
      },
    ];
  });
