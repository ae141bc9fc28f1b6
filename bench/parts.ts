import type { Page } from '@playwright/test';
import { type Bench, compare, type Row, workDuring, workOfFrame } from './measure.ts';

/** Opens one of the small pages, measures it, and closes it. */
async function measurePage(
  { browser, pages }: Bench,
  name: string,
  selector: string,
  measure: (page: Page) => Promise<number>,
): Promise<number> {
  const page = await browser.newPage();
  await page.goto(pages + name);
  await page.locator(selector).first().waitFor();
  const result = await measure(page);
  await page.close();
  return result;
}

const keys = 100;

/** Measures the work for a typed character in a long text. */
export async function measureEditor(bench: Bench): Promise<Row[]> {
  async function workOfKey(page: Page) {
    const type = () => page.keyboard.type('a'.repeat(keys));
    await page.getByRole('textbox').locator('p').first().click();
    // The browser runs new code more slowly, so type some characters first.
    await type();
    return (await workDuring(page, type)) / keys;
  }
  const work = await compare(
    () => measurePage(bench, '?editor=50000', '[role=textbox]', workOfKey),
    () => measurePage(bench, '?editor=500', '[role=textbox]', workOfKey),
  );
  const what = 'Editor with 50,000 characters: a key';
  return [{ what, ...work, reference: 'in 500 characters', unit: 'ms' }];
}

const newLines = 50;

/** Measures the work for a new line in a long live transcript. */
export async function measureLiveLines(bench: Bench): Promise<Row[]> {
  async function workOfLine(page: Page) {
    const addLines = () =>
      page.evaluate(
        (count) => (window as unknown as { addLines(count: number): unknown }).addLines(count),
        newLines,
      );
    await addLines();
    return (await workDuring(page, addLines)) / newLines;
  }
  const work = await compare(
    () => measurePage(bench, '?live=5000', '[data-segment-id]', workOfLine),
    () => measurePage(bench, '?live=50', '[data-segment-id]', workOfLine),
  );
  const what = 'Live transcript of 5,000 lines: a new line';
  return [{ what, ...work, reference: 'after 50 lines', unit: 'ms' }];
}

/** Measures the work for each frame while a long list scrolls. */
export async function measureList(bench: Bench): Promise<Row[]> {
  const measure = (rows: number) =>
    measurePage(bench, `?list=${rows}`, 'section', (page) => workOfFrame(page, 'section'));
  const work = await compare(
    () => measure(10_000),
    () => measure(100),
  );
  const what = 'List of 10,000 rows: a frame while it scrolls';
  return [{ what, ...work, reference: 'one of 100 rows', unit: 'ms' }];
}
