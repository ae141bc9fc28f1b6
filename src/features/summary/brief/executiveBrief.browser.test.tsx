/*
 * Tests the card with the picture in a real browser, against a service whose answers each test
 * scripts beforehand. The tests render `ExecutiveBriefCard`, wait until the page shows the
 * expected state, and often check which requests the service received. Between them they cover
 * loading, failing, copying, shared pages and zooming. An answer has to be scripted before the
 * render or click that requests it.
 */
import '#ui/styles/styles.css';
import { service } from '#base/testing/service.ts';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { cdp, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { t } from '#i18n/texts.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import type { ExecutiveBrief } from '#models/summary/executiveBrief.ts';
import { ExecutiveBriefCard } from './ExecutiveBriefCard.tsx';

/**
 * Its own size is 40 by 20, while `bundle` declares 400 by 200. A `naturalWidth` of 40 thus proves
 * that the browser has loaded the file itself, and doesn't just repeat the declared size.
 */
const svg =
  '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20"><rect width="40" height="20"/></svg>';
const bundleCall = 'GET /summary/runs/r/bundle';
/**
 * Accepts any text as the content, so a test can also deliver a picture that the browser can't
 * show. The bytes travel as base64 in the JSON.
 */
const bundle = (content: string) => ({
  run: { runId: 'r', documentRevision: '1' },
  artifacts: [
    {
      runId: 'r',
      executiveBrief: {
        image: { contentType: 'image/svg+xml', inlineContent: btoa(content) },
        width: 400,
        height: 200,
        sourceDocumentRevision: '1',
      },
    },
  ],
});

beforeAll(async () => storeTokens(await service.signIn()));
beforeEach(async () => {
  // A test that called `waiting` leaves its fake timers behind, so the real ones return before
  // anything else runs.
  vi.useRealTimers();
  await service.reset();
});

/**
 * Looks the elements up anew on each call, since the card replaces them while it loads or folds.
 * In spite of the `!`, `button` returns undefined if there is no match, and a test below relies on
 * this.
 */
const card = (place: HTMLElement) => ({
  picture: () => place.querySelector('img'),
  button: (name: string) =>
    [...place.querySelectorAll('button')].find(
      (button) => button.ariaLabel === name || button.textContent === name,
    )!,
});

/**
 * Stops the clock for `setTimeout` only, so the 500 ms of the card pass when a test advances them,
 * however slow the machine is.
 */
const waiting = () => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });

test('shows the picture of a summary, and nothing if there is none', async () => {
  waiting();
  await service.script(bundleCall, { status: 200, body: bundle(svg) });
  const { picture } = card(renderElement(<ExecutiveBriefCard key="1" runId="r" />));
  await expect.poll(() => picture()?.naturalWidth).toBe(40);

  // A run without artifacts has no picture. The other key makes React start with a fresh card
  // instead of keeping the state of the first.
  await service.script(bundleCall, { status: 200, body: { run: { runId: 'r' } } });
  const without = renderElement(<ExecutiveBriefCard key="2" runId="r" />);
  await expect.poll(() => without.textContent).toBe('');
});

test('does not blend the picture with the background that a contrast theme has replaced', async () => {
  const force = (value: string) =>
    cdp().send('Emulation.setEmulatedMedia', { features: [{ name: 'forced-colors', value }] });
  await force('active');
  // Runs even if the test fails. The emulation applies to the page, so it would otherwise affect
  // the tests that follow.
  onTestFinished(() => force('').then(() => {}));
  await service.script(bundleCall, { status: 200, body: bundle(svg) });
  const { picture } = card(renderElement(<ExecutiveBriefCard runId="r" />));
  await expect.poll(() => picture()?.naturalWidth).toBe(40);
  expect(getComputedStyle(picture()!).mixBlendMode).toBe('normal');
});

test('loads a new picture after a correction, and shows the old one until then', async () => {
  await service.script(bundleCall, { status: 200, body: bundle(svg) }, 2);
  const { picture } = card(renderElement(<ExecutiveBriefCard runId="r" corrected="1" />));
  await expect.poll(() => picture()?.naturalWidth).toBe(40);
  const before = picture()!.src;
  const later = card(renderElement(<ExecutiveBriefCard runId="r" corrected="2" />));
  // Checked without polling, because the old picture has to be there from the first render with
  // the new correction, not only after the second answer.
  expect(later.picture()?.src).toBe(before);
  const reads = async () => (await service.requests()).filter(({ call }) => call === bundleCall);
  await expect.poll(reads).toHaveLength(2);
});

test('keeps space for a picture that loads slowly, and removes the space if there is none', async () => {
  waiting();
  // The answer is held back until `service.release()`, so the card is certain to be loading while
  // the time advances.
  const nothing = { held: true, status: 200, body: { run: { runId: 'r' } } };
  await service.script(bundleCall, nothing);
  const place = renderElement(<ExecutiveBriefCard runId="r" />);
  const awaited = () => place.querySelector('[data-awaited]');
  expect(awaited()).toBeTruthy();
  // Exactly the patience of the card. The text below is shown from now on, and the placeholder
  // keeps its space.
  vi.advanceTimersByTime(500);
  await expect.poll(awaited).toBeNull();
  expect(place.offsetHeight).toBeGreaterThan(100);
  await service.release();
  // The released answer has no picture, so the card disappears together with the space it kept.
  await expect.poll(() => place.textContent).toBe('');
});

test('loads the picture again when the user clicks on the error', async () => {
  // The request succeeds, but the content isn't an image. The error therefore comes from the
  // browser, not from the call.
  await service.script(bundleCall, { status: 200, body: bundle('no picture') });
  const place = renderElement(<ExecutiveBriefCard runId="r" />);
  await expect.poll(() => place.textContent).toContain(t('common.tapToRetry'));
  await service.script(bundleCall, { status: 200, body: bundle(svg) });
  place.querySelector<HTMLElement>('.vl-load-failed')!.click();
  await expect.poll(() => card(place).picture()?.naturalWidth).toBe(40);
});

test('copies the picture in full size, and does not load it again when the section is unfolded', async () => {
  // Collects what the card would put on the clipboard, so the test neither needs the permission
  // nor changes the real clipboard.
  const written: ClipboardItem[] = [];
  vi.spyOn(navigator.clipboard, 'write').mockImplementation(async (items) => {
    written.push(...items);
  });
  await service.script(bundleCall, { status: 200, body: bundle(svg) });
  const place = renderElement(<ExecutiveBriefCard runId="r" />);
  const { picture, button } = card(place);
  await expect.poll(picture).toBeTruthy();
  button(t('common.copy')).click();
  await expect.poll(() => written).toHaveLength(1);
  // The PNG has the size that the brief declares, not the 40 by 20 of the SVG.
  const png = await createImageBitmap(await written[0]!.getType('image/png'));
  expect([png.width, png.height]).toEqual([400, 200]);

  // The same button folds and unfolds the section. It is found by the title of the section.
  button(t('detail.executiveBrief')).click();
  await expect.poll(picture).toBeNull();
  expect(button(t('common.copy'))).toBeUndefined();
  button(t('detail.executiveBrief')).click();
  await expect.poll(picture).toBeTruthy();
  // Still one request, the one from the first render, although the image was removed and created
  // again.
  expect((await service.requests()).filter(({ call }) => call === bundleCall)).toHaveLength(1);
});

test('requests the picture of a shared summary only when the user clicks on refresh', async () => {
  const place = renderElement(<ExecutiveBriefCard runId="r" shareToken="s" />);
  // On a shared page, the first attempt uses only `initialBrief`. There is none here, so the
  // message appears at once and without a request.
  expect(place.textContent).toContain(t('detail.executiveBriefUnavailable'));
  expect(await service.requests()).toEqual([]);
  const { executiveBrief } = bundle(svg).artifacts[0]!;
  const share = { moment: { id: '1' }, executiveBrief };
  await service.script('GET /shares/s', { status: 200, body: share });
  const { picture, button } = card(place);
  // Refreshing starts the second attempt, which reads the share itself.
  button(t('detail.executiveBriefRefresh')).click();
  await expect.poll(() => picture()?.naturalWidth).toBe(40);
});

test('zooms by button and by pinching, from the whole picture to three times its size', async () => {
  const brief: ExecutiveBrief = {
    image: { inline_content: new TextEncoder().encode(svg) },
    content_type: 'image/svg+xml',
    width: 400,
    height: 200,
    alt_text: 'Plans',
    source_document_revision: '1',
    speaker_map_revision: '0',
  };
  // The picture is handed over with the page, so this test scripts no answer.
  const place = renderElement(<ExecutiveBriefCard runId="r" shareToken="s" initialBrief={brief} />);
  await expect.poll(card(place).picture).toBeTruthy();
  place.querySelector<HTMLElement>('.vl-executive-brief-preview')!.click();
  // Searches the whole document, so it doesn't matter where the sheet puts its elements.
  const viewer = () => document.querySelector<HTMLElement>('.vl-executive-brief-viewer')!;
  await expect.poll(viewer).toBeTruthy();
  const zoom = () => viewer().querySelector('output')!.textContent;
  const { button } = card(viewer());
  expect(button(t('settings.zoomOut')).disabled).toBe(true);
  await userEvent.click(button(t('settings.zoomIn')));
  expect(zoom()).toBe('125%');

  const region = viewer().querySelector<HTMLElement>('.vl-executive-brief-viewport')!;
  const image = region.querySelector('img')!;
  // Puts two fingers `apart` pixels to the left and right of the middle of the image, so their
  // distance is twice `apart`. The event must end up prevented, or the browser would zoom the page
  // as well.
  const touch = (type: string, apart: number) => {
    const { left, top, width, height } = image.getBoundingClientRect();
    const [x, y] = [left + width / 2, top + height / 2];
    const touches = [-apart, apart].map(
      (offset, identifier) =>
        new Touch({ identifier, target: image, clientX: x + offset, clientY: y }),
    );
    const event = new TouchEvent(type, {
      touches,
      changedTouches: touches,
      bubbles: true,
      cancelable: true,
    });
    image.dispatchEvent(event);
    expect(event.defaultPrevented).toBe(true);
  };
  touch('touchstart', 20);
  // The distance grows from 40 to 80 pixels, so the zoom doubles from 1.25 to 2.5.
  touch('touchmove', 40);
  await expect.poll(zoom).toBe('250%');
  // A distance of 800 pixels would give 1.25 * 800 / 40 = 25, which is limited to 3.
  touch('touchmove', 400);
  await expect.poll(zoom).toBe('300%');
  expect(button(t('settings.zoomIn')).disabled).toBe(true);
  // The picture grew around the fingers in its middle, so the region had to scroll to the right.
  expect(region.scrollLeft).toBeGreaterThan(0);
});
