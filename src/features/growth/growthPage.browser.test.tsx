/*
 * Tests what makes the growth page load its campaigns again, with scripted answers of the test
 * service. `open` first shows a campaign with a claimable lamp and then scripts an expired one, so
 * the word "Expired" proves that the page has asked again. The tests differ in the trigger: a
 * failed claim, the passed end of the campaign, or news of earned points.
 */
import { service } from '#base/testing/service.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import '#ui/styles/styles.css';
import { growthApi } from './api.ts';
import GrowthPage from './GrowthPage.tsx';
import { announceGrowthNews } from './growthNews.ts';

const benefit = { benefitId: 'lamp', name: 'Lamp' };
/**
 * The statuses of the campaign and of its grant vary separately, while the milestone stays
 * completed.
 */
const campaign = (status: string, grant: string, endsAt?: string) => ({
  campaignId: 'spring',
  templateRef: { templateId: 'spring' },
  name: 'Spring',
  status: `ACTIVITY_STATUS_${status}`,
  endsAt,
  milestones: [
    {
      milestone: { milestoneId: 'first', name: 'First steps', benefits: [benefit] },
      status: 'MILESTONE_STATUS_COMPLETED',
      grants: [{ grantId: 'lamp', benefit, status: `ACTIVITY_GRANT_STATUS_${grant}` }],
    },
  ],
});
const answer = (activity: object, times?: number) =>
  service.script(
    'GET /growth/activities',
    { status: 200, body: { activities: [activity] } },
    times,
  );

const spring = page.getByRole('region', { name: 'Spring' });
/**
 * The word can occur for both the campaign and its benefit, so take the first.
 */
const over = spring.getByText('Expired', { exact: true }).first();

async function open(endsAt?: string) {
  await answer(campaign('IN_PROGRESS', 'CLAIMABLE', endsAt));
  renderElement(
    <MemoryRouter>
      <ToastProvider>
        <GrowthPage />
      </ToastProvider>
    </MemoryRouter>,
  );
  // Wait for the button before scripting the next answer, or the first load could already get the
  // expired campaign.
  await expect.element(spring.getByRole('button', { name: 'Claim' })).toBeEnabled();
  await answer(campaign('EXPIRED', 'EXPIRED', endsAt), 9);
}

beforeEach(async () => {
  await service.reset();
  storeTokens(await service.signIn());
});

test('removes the claim button if the benefit expired before the user claimed it', async () => {
  await open();
  await spring.getByRole('button', { name: 'Claim' }).click();
  await expect.element(page.getByText('Couldn’t claim it. Please try again.')).toBeVisible();
  await expect.element(over).toBeVisible();
  await expect.element(spring.getByRole('button', { name: 'Claim' })).not.toBeInTheDocument();
});

test('marks a campaign as expired as soon as its end has passed', async () => {
  // Stop the clock, so that only the end of the campaign can cause a reload.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const end = Date.now() + 10_000;
  await open(new Date(end).toISOString());
  // The clock stands exactly on the end, so this moment already has to count as over.
  vi.setSystemTime(end);
  window.dispatchEvent(new Event('focus'));
  await expect.element(over).toBeVisible();
});

test('reloads the campaigns when another page reports earned points', async () => {
  await open();
  // The news carries the growth home, which contains no campaigns, so the page has to request them
  // itself.
  announceGrowthNews(await growthApi.getGrowthHome());
  await expect.element(over).toBeVisible();
});
