import { dataAddress } from '#hosts/base64.ts';

/** Ends when the picture can be seen, or is known not to come. */
export async function pictureReady(image: HTMLImageElement): Promise<void> {
  // A lazy picture would wait until somebody scrolls to it.
  image.loading = 'eager';
  await image.decode().catch(() => undefined);
}

export async function picturesReady(element: Element): Promise<void> {
  await Promise.all([...element.querySelectorAll('img')].map(pictureReady));
}

async function keepPicture(brief: Element): Promise<void> {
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

function leaveOut(brief: Element): void {
  const block = brief.closest('[data-section-id="__leading"]');
  brief.remove();
  if (block?.childElementCount === 0) block.remove();
}

/** The addresses of briefs are short-lived, so their pictures go into the copy itself. */
export async function keepBriefs(copy: Element): Promise<void> {
  const briefs = [...copy.querySelectorAll('.vl-executive-brief')];
  await Promise.all(briefs.map((brief) => keepPicture(brief).catch(() => leaveOut(brief))));
}
