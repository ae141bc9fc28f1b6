import { dataAddress } from '#hosts/base64.ts';

/** Waits until the image has loaded or has failed to load. */
export async function pictureReady(image: HTMLImageElement): Promise<void> {
  // The browser would load a lazy image only after the user has scrolled to it.
  image.loading = 'eager';
  await image.decode().catch(() => undefined);
}

export async function picturesReady(element: Element): Promise<void> {
  await Promise.all([...element.querySelectorAll('img')].map(pictureReady));
}

async function embedImage(brief: Element): Promise<void> {
  const image = brief.querySelector('img');
  if (!image) throw new Error('No picture');
  const answer = await fetch(image.currentSrc || image.src, { cache: 'no-store' });
  if (!answer.ok) throw new Error('No picture');
  const picture = await answer.blob();
  const bytes = new Uint8Array(await picture.arrayBuffer());
  image.removeAttribute('srcset');
  image.loading = 'eager';
  image.src = dataAddress(bytes, picture.type);
  await image.decode();
}

function removeBrief(brief: Element): void {
  const block = brief.closest('[data-section-id="__leading"]');
  brief.remove();
  if (block?.childElementCount === 0) block.remove();
}

/**
 * Stores the images of executive briefs in the copy itself, because their URLs expire soon. Removes briefs whose image
 * can't be loaded.
 */
export async function embedBriefImages(copy: Element): Promise<void> {
  const briefs = [...copy.querySelectorAll('.vl-executive-brief')];
  await Promise.all(briefs.map((brief) => embedImage(brief).catch(() => removeBrief(brief))));
}
