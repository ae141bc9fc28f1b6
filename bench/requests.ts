import type { Browser, Page } from '@playwright/test';
import type { Measurement } from './measure.ts';
import { openPage } from './recordingPage.ts';
import { withService } from './withService.ts';

const countedMinutes = 10;
const stepMs = 1000;
/** For the answers, which come by the clock on the wall. */
const answerMs = 15;

const letPass = async (page: Page, minutes: number) => {
  for (let passed = 0; passed < minutes * 60_000; passed += stepMs) {
    await page.clock.runFor(stepMs);
    await page.waitForTimeout(answerMs);
  }
};

/** What a page asks for in an hour while nobody does anything. */
async function requestsInHour(page: Page): Promise<number> {
  // What has just changed is still being followed up.
  await letPass(page, 1);
  let asked = 0;
  const count = () => (asked += 1);
  page.on('request', count).on('websocket', count);
  await letPass(page, countedMinutes);
  page.off('request', count).off('websocket', count);
  return (asked * 60) / countedMinutes;
}

const changeSight = (page: Page, hidden: boolean) =>
  page.evaluate((isHidden) => {
    Object.defineProperties(document, {
      hidden: { value: isHidden, configurable: true },
      visibilityState: { value: isHidden ? 'hidden' : 'visible', configurable: true },
    });
    document.dispatchEvent(new Event('visibilitychange'));
  }, hidden);

/** How often pages that are only open wake the line. */
export const measureRequests = (browser: Browser): Promise<Measurement[]> =>
  withService(async (service) => {
    const home = await openPage(
      {
        async newContext(options) {
          const context = await browser.newContext(options);
          await context.clock.install();
          return context;
        },
      },
      service,
    );
    const seen = await requestsInHour(home);
    await changeSight(home, true);
    const hidden = await requestsInHour(home);
    await changeSight(home, false);
    await home.context().setOffline(true);
    const offline = await requestsInHour(home);
    await home.context().close();

    const guest = await browser.newPage();
    await guest.clock.install();
    await guest.goto(
      await service.addressOfSession('harbour-day', 'What should the harbour become?'),
    );
    const watched = await requestsInHour(guest);
    await guest.close();

    const row = (what: string, requests: number, most: number): Measurement => ({
      what: `Requests in an hour of ${what}`,
      value: requests.toFixed(0),
      goal: `at most ${most}`,
    });
    return [
      row('an idle home that is seen', seen, 420),
      row('an idle home that nobody sees', hidden, 20),
      row('an idle home without a network', offline, 0),
      row('a guest of a session that is not live', watched, 70),
    ];
  });
