/*
 * Drives the demo page in a real browser, with the query string selecting the view that each test
 * needs. The tests find controls by their Chinese labels, so the language is set before each of
 * them. Downloads and clipboard writes are replaced by spies, and the editing test compares the
 * service's request log before and after.
 */
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { setLanguage } from '#i18n/languages.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import SummaryCardsDemoPage from '../SummaryCardsDemoPage.tsx';

/**
 * `exact` matters only for string names. A regular expression is matched as it is.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const tab = (name: string) => page.getByRole('tab', { name, exact: true });

function open(query = '') {
  renderElement(
    <MemoryRouter initialEntries={[`/demo/summary-cards${query}`]}>
      <ToastProvider>
        <SummaryCardsDemoPage />
      </ToastProvider>
    </MemoryRouter>,
  );
}

beforeEach(() => setLanguage('zh'));

test('a new speaker name changes all references to the speaker, but no other text', async () => {
  // `elsewhere` is not one of the summary views, and `viewNamed` turns such a name into `live`.
  open('?view=elsewhere');
  await page.getByRole('combobox').selectOptions('许然');
  await expect
    .element(page.getByText('许然确认周三上线，会后还要请林悦再核对一遍清单。'))
    .toBeVisible();
  await expect.element(page.getByRole('cell', { name: '许然的直接交付' })).toBeVisible();
  await tab('会后总结 · 18 类').click();
  await expect
    .element(page.getByText('许然确认周三上线，会后还要请林悦再核对一遍清单。'))
    .toBeVisible();
});

test('exports all mind maps as one file, in the order of the page', async () => {
  const files: [name: string, text: Promise<string>][] = [];
  const urls = vi.spyOn(URL, 'createObjectURL');
  // The mocked click keeps the browser from downloading the file. At that moment the latest call
  // of `createObjectURL` holds the blob of this download, so its text can be read together with
  // the file name.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (
    this: HTMLAnchorElement,
  ) {
    files.push([this.download, (urls.mock.lastCall![0] as Blob).text()]);
  });
  open('?view=mindmap');
  await button('Markdown 文件').click();
  await expect.element(page.getByText('Markdown 文件已导出')).toBeVisible();
  vi.restoreAllMocks();
  expect(files.map(([name]) => name)).toEqual(['多层导图.md']);
  // `[^]` also matches line breaks, so this passes only if the first text comes somewhere before
  // the second one.
  expect(await files[0]![1]).toMatch(/让纪要好读[^]+周三上线/);
});

test('copies the whole summary, even if the page has rendered only a part of it', async () => {
  const copied = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  open('?view=final');
  await expect.element(button('复制全文')).toBeVisible();
  // The element is clicked directly, right after the button appears, so that the page gets little
  // time to render the rest. The export itself has to wait for it.
  (button('复制全文').element() as HTMLElement).click();
  await expect.element(page.getByText('全文已复制')).toBeVisible();
  expect(copied.mock.lastCall![0]).toContain('一天中什么时候浇水最好？');
});

test('keeps edits of a section on the page, and sends no request', async () => {
  await service.reset();
  resetSession();
  storeTokens(await service.signIn());
  /** The client may report a slow page to the service. */
  const sent = async () =>
    (await service.requests()).filter(({ path }) => !path.startsWith('/analytics/'));
  // This is taken after the sign-in, so that the requests of the sign-in are in both lists and
  // only those of the editing could make a difference.
  const before = await sent();
  open('?view=editing');
  await button(/编辑.*章节纪要/).click();
  // While one section is being edited, the edit button of another one is gone. It must return
  // after the edit is finished.
  await expect.element(button(/编辑.*发言人/)).not.toBeInTheDocument();
  await page.getByRole('textbox', { name: '概要' }).fill('改过的摘要');
  // Other editors would store the unsaved text on the device within this time.
  await new Promise((resolve) => setTimeout(resolve, 500));
  // Joining all values finds the text under whatever key it might be stored.
  expect(Object.values(localStorage).join()).not.toContain('改过的摘要');
  await button('完成').click();
  await expect.element(page.getByText('改过的摘要')).toBeVisible();
  await expect.element(button(/编辑.*发言人/)).toBeVisible();
  expect(await sent()).toEqual(before);
});

test('the sections of a record can be edited', async () => {
  open('?view=reading');
  const detail = page.getByRole('region', { name: '纪要详情' });
  await detail.getByRole('button', { name: /编辑.*结论/ }).click();
  await page.getByRole('textbox').nth(1).fill('先写下任务');
  await button('完成').click();
  await expect.element(detail.getByText('先写下任务')).toBeVisible();
  await expect.element(detail.getByRole('heading', { name: '问题' }).first()).toBeVisible();
});

test('the speaker of a record can be renamed, and all records can be deleted', async () => {
  open('?view=reading');
  const detail = page.getByRole('region', { name: '纪要详情' });
  await expect.element(detail.getByRole('heading', { name: /^AI UI设计/ })).toBeVisible();
  await detail.getByRole('button', { name: '编辑“主讲人”' }).click();
  // The keys go to the focused element, so this relies on the click above having put the focus
  // into the name field.
  await userEvent.keyboard('许然{Enter}');
  await expect.element(detail.getByRole('button', { name: /许然/ })).toBeVisible();

  await page.getByRole('searchbox').fill('评审');
  await expect.element(page.getByText('1 条记录')).toBeVisible();
  await page.getByRole('searchbox').fill('什么也没有');
  await button('清除筛选').click();
  // The filter has to be cleared first, since no record matches it. The list shrinks with each
  // click, so the first button belongs to another record every time.
  for (let left = 5; left > 0; left--) await button('删除').first().click();
  await expect.element(page.getByText('示例记录已清空，刷新页面可恢复。')).toBeVisible();
});
