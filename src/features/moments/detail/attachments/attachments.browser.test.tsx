/*
 * Runs the attachment components in a browser against a test service. The moment is loaded once
 * and shared through `detail`, while the service is reset before each test. The tests cover
 * opening, reusing, renewing and retrying downloads, and files that can't be decoded or loaded.
 */
import { service } from '#base/testing/service.ts';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { momentsApi } from '#models/moments/api.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import { AttachmentItem } from './AttachmentItem.tsx';
import { MomentAttachments } from './MomentAttachments.tsx';
import { TextAttachmentPreview } from './TextAttachmentPreview.tsx';

let detail: MomentDetail;

beforeAll(async () => {
  storeTokens(await service.signIn());
  const { moments } = await momentsApi.listMoments();
  // If no title matches, the destructuring throws and the whole file fails here rather than in a
  // single test.
  const { id } = moments.find(({ title }) => title.includes('how tides work'))!;
  detail = await momentsApi.getMoment(id);
});
// Only the service is reset. `detail` is shared, so a test must copy it instead of changing it.
beforeEach(() => service.reset());

const unavailable = page.getByText('This file can’t be opened right now');

test('a short text opens in a dialog, and a picture is a link', async () => {
  renderElement(<MomentAttachments detail={detail} />);
  // The link has no `href` until its download has arrived, so this assertion also waits for the
  // loading.
  await expect
    .element(page.getByRole('link', { name: /Spring and neap/ }))
    .toHaveAttribute('href', expect.stringMatching(/^http/));
  await page.getByRole('button', { name: /Tide table/ }).click();
  await expect.element(page.getByText('Two high tides a day')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Download' })).toBeVisible();
});

test('keeps the download URLs when the moment is loaded again', async () => {
  const asked = async () =>
    (await service.requests()).filter(({ path }) => path.endsWith('/download-url')).length;
  renderElement(<MomentAttachments detail={detail} />);
  await expect.element(page.getByRole('button', { name: /Tide table/ })).toBeVisible();
  // The button exists only once its download is there, so the count is taken after the URLs were
  // requested.
  const before = await asked();
  // The clone has equal content but a new identity, as after a reload. Comparing by identity alone
  // would request the URLs again.
  renderElement(<MomentAttachments detail={structuredClone(detail)} />);
  expect(await asked()).toBe(before);
});

test('renews the download URLs when the device wakes up after they have expired', async () => {
  renderElement(<MomentAttachments detail={detail} />);
  const link = page.getByRole('link', { name: /Spring and neap/ });
  await expect.element(link).toBeVisible();
  const asked = async () =>
    (await service.requests()).filter(({ path }) => path.endsWith('/download-url')).length;
  const before = await asked();
  // Moves the clock nine hours ahead, past the expiry. Only `Date` is faked, because the polling
  // below needs real timers.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 9 * 3_600_000 });
  onTestFinished(() => void vi.useRealTimers());
  window.dispatchEvent(new Event('focus'));
  // Each URL is requested exactly once more: two requests before would make four in total.
  await expect.poll(asked).toBe(before * 2);
});

test("a download URL that couldn't be loaded can be requested again", async () => {
  // The second source is the text, and the first is the picture.
  const [, text] = detail.sources;
  await service.script(`GET /moment-assets/${text!.asset_id}/download-url`, { status: 500 });
  renderElement(<MomentAttachments detail={detail} />);
  // A failed text isn't previewable, so it appears as a disabled link until the retry turns it
  // into a button.
  await expect.element(page.getByRole('link', { disabled: true })).toBeVisible();
  await page.getByRole('button', { name: /can’t be opened/ }).click();
  await expect.element(page.getByRole('button', { name: /Tide table/ })).toBeVisible();
  await expect.element(unavailable).not.toBeInTheDocument();
});

test("a text file that isn't UTF-8 can be saved, and shows the known text, if any", async () => {
  // 0x68 is the letter h, but 0xff never occurs in UTF-8, so the strict decoder rejects the file.
  // The bytes are kept, which is why the download button still appears.
  const url = URL.createObjectURL(new Blob([new Uint8Array([0x68, 0xff])]));
  renderElement(<TextAttachmentPreview label="notes.txt" url={url} />);
  await expect.element(page.getByText('This file can’t be previewed')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Download' })).toBeVisible();
  // The known text replaces the message, because decoding gave undefined.
  renderElement(<TextAttachmentPreview label="notes.txt" url={url} text="What it said" />);
  await expect.element(page.getByText('What it said')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Download' })).toBeVisible();
});

test("shows an error if a file can't be loaded", async () => {
  // The added letter makes a blob URL that was never registered, so the request fails. With
  // neither bytes nor a known text, the error is all there is to show.
  renderElement(
    <TextAttachmentPreview label="notes.txt" url={URL.createObjectURL(new Blob()) + 'x'} />,
  );
  await expect.element(unavailable).toBeVisible();
});

test("shows an icon in place of a picture that the browser can't decode", async () => {
  const [handout] = detail.sources;
  const { asset } = await momentAssetsApi.getMomentAssetDownload(handout!.asset_id!);
  // The type starts with `image/`, so an `img` is tried first. Its content can't be decoded, and
  // the error event switches to the icon.
  const download = {
    asset: { ...asset, filename: 'IMG_1.heic', mime_type: 'image/heic' },
    download_url: URL.createObjectURL(new Blob(['no picture that it knows'])),
  };
  const place = renderElement(
    <AttachmentItem source={handout!} download={download} loading={false} onPreview={() => {}} />,
  );
  await expect.element(page.getByText('IMG_1.heic')).toBeVisible();
  // Polls because the `img` disappears only after the browser has reported the error.
  await expect.poll(() => place.querySelector('img')).toBeNull();
});
