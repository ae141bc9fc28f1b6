/*
 * Counts the requests and web sockets of idle pages while a fake clock runs, so that ten minutes
 * pass in much less real time. One home page is counted three times, first seen, then hidden, then
 * shown again but offline. A guest's page of a session follows, and each count is scaled to an
 * hour.
 */
import type { Browser, Page } from '@playwright/test';
import type { Measurement } from './measure.ts';
import { openPage } from './recordingPage.ts';
import { withService } from './withService.ts';

const countedMinutes = 10;
const stepMs = 1000;
/** Real time after each step of the fake clock, so that responses can arrive. */
const answerMs = 15;

/**
 * Small steps matter: in one big jump, later timers would fire before the responses to earlier
 * requests had arrived. Ten minutes are 600 steps, so they take at least 9 real seconds.
 */
const passMinutes = async (page: Page, minutes: number) => {
  for (let passed = 0; passed < minutes * 60_000; passed += stepMs) {
    await page.clock.runFor(stepMs);
    await page.waitForTimeout(answerMs);
  }
};

/** Returns how many requests an idle page sends in an hour. */
async function requestsInHour(page: Page): Promise<number> {
  // The first minute doesn't count, because the page may still send requests due to the last change.
  await passMinutes(page, 1);
  let sent = 0;
  const count = () => (sent += 1);
  page.on('request', count).on('websocket', count);
  await passMinutes(page, countedMinutes);
  page.off('request', count).off('websocket', count);
  // Seven requests in ten minutes become 42, so results are multiples of 6.
  return (sent * 60) / countedMinutes;
}

/**
 * The properties must stay configurable, because the same document is hidden and later shown
 * again. The second definition would throw otherwise.
 */
const setHidden = (page: Page, hidden: boolean) =>
  page.evaluate((isHidden) => {
    Object.defineProperties(document, {
      hidden: { value: isHidden, configurable: true },
      visibilityState: { value: isHidden ? 'hidden' : 'visible', configurable: true },
    });
    // Redefining the properties fires no event, so the page's listeners have to be told.
    document.dispatchEvent(new Event('visibilitychange'));
  }, hidden);

/** Measures how often idle pages use the network. */
export const measureRequests = (browser: Browser): Promise<Measurement[]> =>
  withService(async (service) => {
    const home = await openPage(
      {
        // The clock is installed before the context has a page, so the home's timers run on the
        // fake clock from the start.
        async newContext(options) {
          const context = await browser.newContext(options);
          await context.clock.install();
          return context;
        },
      },
      service,
    );
    const seen = await requestsInHour(home);
    await setHidden(home, true);
    const hidden = await requestsInHour(home);
    // Shows the page again first, so that the next count reflects only the lost network.
    await setHidden(home, false);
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
