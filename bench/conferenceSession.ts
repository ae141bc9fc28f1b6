import type { Browser, Page } from '@playwright/test';
import { RunEventSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import { create, toBinary } from '#schema/runtime.ts';
import { median, type Measurement } from './measure.ts';
import { tasksIn } from './tasks.ts';
import { shows, visit } from './visit.ts';
import { withService } from './withService.ts';

const runs = 5;
const lineSeconds = 6;
const linesIn = (hours: number) => (hours * 3600) / lineSeconds;
const short = linesIn(1 / 12);
const long = linesIn(8);
const measuredLines = 60;

interface SessionAnswer {
  detail: { transcript: { segments: { segmentId: string; startMs: string }[] } };
}

/** Lengthens the transcript of a session to the given number of lines, by repeating the lines of each response. */
const lengthen = (lines: number) => (page: Page) =>
  page.route(/\/sessions\/\d+$/, async (route) => {
    if (route.request().resourceType() === 'document') return route.continue();
    const response = await route.fetch();
    const json = (await response.json()) as SessionAnswer;
    const { segments } = json.detail.transcript;
    json.detail.transcript.segments = Array.from({ length: lines }, (_, line) => ({
      ...segments[line % segments.length]!,
      segmentId: `line-${line}`,
      startMs: String(line * lineSeconds * 1000),
    }));
    return route.fulfill({ response, json });
  });

/** Returns how many bytes of compressed script the page has loaded when the first line of the transcript appears. */
const scriptBeforeWords = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        new MutationObserver((_changes, watch) => {
          if (!document.querySelector('[data-segment-id]')) return;
          watch.disconnect();
          const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
          const scripts = files.filter(({ name }) => name.endsWith('.js'));
          resolve(scripts.reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0));
        }).observe(document, { childList: true, subtree: true });
      }),
  );

/** Returns the processor time in milliseconds that new lines take in a session that already has `lines` lines. */
async function measureLinesAfter(
  browser: Browser,
  address: string,
  lines: number,
): Promise<number> {
  const page = await browser.newPage();
  let sent = 0;
  let sendLine = () => {};
  await page.routeWebSocket(/\/events$/, (socket) => {
    sendLine = () => {
      sent += 1;
      const value = {
        segmentId: `line-${sent}`,
        text: `Everybody agreed to look at the numbers again before the next meeting. ${sent}`,
        startMs: BigInt(sent * lineSeconds * 1000),
        speaker: { speakerId: `${sent % 4}`, displayName: `Person ${sent % 4}` },
      };
      const event = { case: 'asrFinal' as const, value };
      const message = create(RunEventSchema, { runId: 'run', sequence: BigInt(sent), event });
      socket.send(Buffer.from(toBinary(RunEventSchema, message)));
    };
    socket.onMessage(() => {
      while (sent < lines) sendLine();
    });
  });
  const addLines = async (count: number) => {
    for (let line = 0; line < count; line += 1) {
      sendLine();
      await page.waitForTimeout(120);
    }
  };
  await page.goto(address);
  await page.locator(`[data-segment-id="line-${lines}"]`).waitFor();
  // Add some lines before measuring, because the browser runs new code more slowly.
  await addLines(measuredLines / 4);
  await browser.startTracing(page, { categories: ['toplevel'] });
  await addLines(measuredLines);
  const tasks = tasksIn(await browser.stopTracing());
  await page.close();
  return tasks.reduce((total, task) => total + task, 0);
}

/**
 * Measures how much script a guest of a conference loads before the first words, and whether a long session needs as
 * little processor time as a short one.
 */
export const measureConferenceSession = (browser: Browser): Promise<Measurement[]> =>
  withService(async (service) => {
    const ended = await service.addressOfSession('sharing-streets', 'Forty-two tools and no lock');
    const opening = async (lines: number) => {
      const ready = shows('[data-summary-kind]');
      return (await visit(browser, ended, ready, '', lengthen(lines))).busySeconds;
    };
    const openings: Record<'short' | 'long', number>[] = [];
    for (let run = 0; run < runs; run += 1)
      openings.push({ short: await opening(short), long: await opening(long) });
    const opened = (length: 'short' | 'long') => median(openings.map((each) => each[length]));

    const session = await service.addressOfSession(
      'harbour-day',
      'What the tide tells the harbour',
    );
    const running = `${session}?tab=transcript`;
    const early = await measureLinesAfter(browser, running, short);
    const late = await measureLinesAfter(browser, running, long);
    await visit(browser, running, shows('[data-segment-id]'));
    // The previous visit has waited for the first line of the session, so this page can show a line at once.
    let bytes = 0;
    await visit(browser, running, async (page) => {
      bytes = await scriptBeforeWords(page);
    });
    return [
      {
        what: 'Compressed script until the first words of a running conference session',
        value: `${(bytes / 1000).toFixed(0)} KB`,
        goal: 'at most 500 KB',
      },
      {
        what: 'Main-thread time until the minutes of an eight-hour session, against five minutes',
        value: (opened('long') / opened('short')).toFixed(2),
        goal: 'at most 1.5',
      },
      {
        what: 'Processor time for a new line of a session after eight hours, against five minutes',
        value: (late / early).toFixed(2),
        goal: 'at most 1.5',
      },
    ];
  });
