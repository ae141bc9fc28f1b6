import { picturesReady } from '#features/summary/export/image/copiedPictures.ts';

const longestWait = 5000;

/** Waits for the code, which is drawn after its link is known. */
async function codeReady(poster: HTMLElement): Promise<void> {
  const end = Date.now() + longestWait;
  while (poster.querySelector('[data-export-pending]') && Date.now() < end)
    await new Promise((resolve) => setTimeout(resolve, 50));
}

/** A poster as a PNG, three times as large as it shows. */
export async function posterImage(poster: HTMLElement): Promise<Blob> {
  const [{ toBlob }] = await Promise.all([
    import('html-to-image'),
    document.fonts.ready,
    codeReady(poster),
  ]);
  await picturesReady(poster);
  const image = await toBlob(poster, {
    pixelRatio: 3,
    preferredFontFormat: 'woff2',
    style: { margin: '0' },
  });
  if (!image) throw new Error('Poster export failed');
  return image;
}
