/*
 * Saves a profile poster through the real dialog in a browser and examines the pixels of the
 * result. It runs once with the browser's own user agent and once with Safari's, so that both ways
 * of drawing in `posterImage` are covered.
 */
import '#base/testing/service.ts';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { createCanvas } from '#ui/image/pictures.ts';
import '#ui/styles/styles.css';
import { ProfileShareSheet } from './ProfileShareSheet.tsx';

afterEach(() => vi.restoreAllMocks());

/** Returns a red JPEG, which is easy to find in the saved poster. */
function face(): string {
  // A JPEG matters here: the drawing for WebKit converts pictures that aren't PNGs, and a PNG
  // would skip that step.
  const canvas = createCanvas(400, 400);
  const context = canvas.getContext('2d')!;
  context.fillStyle = 'red';
  context.fillRect(0, 0, 400, 400);
  return canvas.toDataURL('image/jpeg');
}

const saving = page.getByRole('button', { name: 'Save image' });

async function savedPicture() {
  // The spy must be in place before the button is clicked. It catches the address of the download
  // link and keeps the browser from saving a file.
  const saved = new Promise<string>((resolve) => {
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function click(
      this: HTMLAnchorElement,
    ) {
      resolve(this.href);
    });
  });
  await saving.click();
  return createImageBitmap(await (await fetch(await saved)).blob());
}

function hasRed(picture: ImageBitmap): boolean {
  const context = createCanvas(picture.width, picture.height).getContext('2d')!;
  context.drawImage(picture, 0, 0);
  const { data } = context.getImageData(0, 0, picture.width, picture.height);
  // Counts nearly pure red pixels, with some tolerance because JPEG changes colours slightly. The
  // threshold is about 2.4% of the 2,073,600 pixels of a poster, so a few stray pixels don't pass.
  let red = 0;
  for (let at = 0; at < data.length; at += 4)
    if (data[at]! > 240 && data[at + 1]! < 20 && data[at + 2]! < 20) red += 1;
  return red > 50_000;
}

/**
 * Contains "AppleWebKit/" but not "Chrome/", which makes `isWebkit` true whatever browser runs the
 * test.
 */
const safari =
  'Mozilla/5.0 (Macintosh; Intel Mac OS X 14_4) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.4 Safari/605.1.15';

test.each([
  ['most browsers', navigator.userAgent],
  ['Safari', safari],
])('saves a poster in full size and with its picture in %s', async (_browser, userAgent) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent);
  const personality = { title: 'Otter', sentence: 'Asks on.', tags: ['curious'] };
  renderElement(
    <ProfileShareSheet
      open
      onClose={() => {}}
      name="Sam"
      personality={personality}
      image={<img src={face()} alt="" />}
    />,
  );
  const picture = await savedPicture();
  // The size is that of the full poster, although the page shows it scaled down.
  expect([picture.width, picture.height]).toEqual([1080, 1920]);
  expect(hasRed(picture)).toBe(true);
});
