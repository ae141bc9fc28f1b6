/*
 * Runs the quote poster's dialog in a browser against a test service, from creating the link to
 * the saved or shared file. The tests cover a retry after a failed link, sharing with its report
 * to the service, and a QR code that never becomes ready. Downloads and the share menu are
 * replaced or watched, so the tests can inspect what would leave the page.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { ToastContext } from '#ui/toast/useToast.ts';
import { QuotePosterSheet } from './QuotePosterSheet.tsx';

// One sign-in serves all tests, while the service is reset before each of them.
beforeAll(async () => {
  storeTokens(await service.signIn());
});
beforeEach(() => service.reset());
afterEach(() => vi.restoreAllMocks());

const open = (title = 'Tides: how they work') =>
  renderElement(
    <QuotePosterSheet open onClose={() => {}} momentId={1} title={title} quote="Two hills" />,
  );

const saving = page.getByRole('button', { name: 'Save image' });

test('saves a poster at three times its size, after a retry has created its link', async () => {
  // Scripted before the dialog opens, because rendering it already requests the link. The failure
  // brings up the button for a retry.
  await service.script('POST /shares', { status: 500 });
  open();
  await page.getByRole('button', { name: /link for the code/ }).click();
  await expect.element(saving).toBeEnabled();
  const code = page.getByAltText('Code that leads to the conversation');
  await expect.element(code).toBeVisible();
  const { naturalWidth, offsetWidth } = code.element() as HTMLImageElement;
  // The code has as many pixels as it will cover in the saved poster, which is drawn at three
  // times its size on the page.
  expect(naturalWidth).toBe(3 * offsetWidth);

  const saved = new Promise<HTMLAnchorElement>((resolve) => {
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function click(
      this: HTMLAnchorElement,
    ) {
      resolve(this);
    });
  });
  await saving.click();
  const { download, href } = await saved;
  // The colon of the title is missing, because `sanitizeFileName` removes it.
  expect(download).toBe('Tides how they work-quote.png');
  const image = await createImageBitmap(await (await fetch(href)).blob());
  expect(image.width).toBe(3 * document.querySelector<HTMLElement>('.vl-poster')!.offsetWidth);
});

test('shares a poster together with its quote, and reports this to the service', async () => {
  const share = vi.fn<(data: ShareData) => Promise<void>>().mockResolvedValue();
  // Must come before `open`, since `canSharePosters` looks for `share` in the navigator. The
  // positive `canShare` leads `shareFile` to the browser's menu instead of the fallback that saves
  // the picture.
  Object.assign(navigator, { share, canShare: () => true });
  open('');
  const button = page.getByRole('button', { name: 'Share', exact: true });
  await expect.element(button).toBeEnabled();
  await button.click();
  await expect.poll(() => share).toHaveBeenCalled();
  const { text, files } = share.mock.lastCall![0];
  // The empty title gives the default file name, without the suffix of a saved poster.
  expect([text, files![0]!.name]).toEqual(['Two hills', 'Vorlane.png']);
  // The export doesn't wait for this report, so the request may arrive after the share and has to
  // be polled for.
  await expect
    .poll(async () => (await service.requests()).map(({ call }) => call))
    .toContain('POST /growth/external-share');
});

test('does not save a poster whose QR code cannot be drawn', async () => {
  const save = vi.spyOn(HTMLAnchorElement.prototype, 'click');
  const showToast = vi.fn(() => () => {});
  // Each call of `Date.now()` returns a second more, so that the export soon reaches its timeout.
  let now = Date.now();
  // The wait of ten seconds is over after about ten checks, which are only 50 ms apart.
  vi.spyOn(Date, 'now').mockImplementation(() => (now += 1000));
  // A QR code holds at most 2,953 bytes, so this address doesn't fit and the code remains pending.
  const tooLong = `https://example.com/${'x'.repeat(3000)}`;
  renderElement(
    <ToastContext value={showToast}>
      <QuotePosterSheet
        open
        onClose={() => {}}
        momentId={0}
        title=""
        quote="Two hills"
        presetShareUrl={tooLong}
      />
    </ToastContext>,
  );
  await saving.click();
  // The message shows that the export has given up. Only then does it mean something that no
  // download was clicked.
  await expect.poll(() => showToast.mock.calls.length).toBe(1);
  expect(save).not.toHaveBeenCalled();
});
