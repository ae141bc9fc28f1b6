import { type Bench, compare, type Row, untilShown, workDuring, workOfFrame } from './measure.ts';

const line = '[data-segment-id]';
const linesPerPage = 500;
const longLength = 10_000;
/** So many lines need a scrollbar, but are all rendered at once. */
const shortLength = 100;

/** Measures whether a conversation with a long transcript opens and scrolls like a short one. */
export async function measureConversation({ browser, service }: Bench): Promise<Row[]> {
  const page = await browser.newPage({ locale: 'en-US' });
  let length = longLength;
  // Repeat the lines of the sample until its transcript has the wanted length.
  await page.route(/\/moments\/\d+\/transcript/, async (route) => {
    const { origin, pathname, searchParams } = new URL(route.request().url());
    const response = await route.fetch({ url: origin + pathname });
    const { transcript } = (await response.json()) as { transcript: { segments: object[] } };
    const start = Number(searchParams.get('page.page_token'));
    const end = Math.min(start + linesPerPage, length);
    const segments = Array.from({ length: end - start }, (_, place) => ({
      ...transcript.segments[place % transcript.segments.length],
      segmentId: `${start + place}`,
      startMs: `${(start + place) * 4000}`,
      durationMs: '4000',
    }));
    const pageInfo = end < length ? { hasMore: true, nextPageToken: `${end}` } : {};
    await route.fulfill({ response, json: { transcript: { ...transcript, segments }, pageInfo } });
  });
  await service.signIn(page);

  /** Opens the conversation, and returns the work until its transcript can be read. */
  async function open(lineCount: number): Promise<number> {
    length = lineCount;
    await page.goto(service.address);
    const link = page.getByRole('link', { name: 'Why reservations get abandoned' });
    await link.waitFor();
    await page.waitForLoadState('networkidle');
    return workDuring(page, async () => {
      await link.click();
      await page.locator('[role=tab]').nth(1).click();
      await untilShown(page, line);
    });
  }
  async function scroll(lineCount: number): Promise<number> {
    await open(lineCount);
    await page.waitForLoadState('networkidle');
    return workOfFrame(page, line);
  }

  const opened = await compare(
    () => open(longLength),
    () => open(shortLength),
  );
  const scrolled = await compare(
    () => scroll(longLength),
    () => scroll(shortLength),
  );
  await page.close();
  const subject = 'Conversation of 10,000 lines';
  const reference = `one of ${shortLength} lines`;
  return [
    { what: `${subject}: work until it can be read`, ...opened, reference, unit: 'ms' },
    { what: `${subject}: a frame while it scrolls`, ...scrolled, reference, unit: 'ms' },
  ];
}
